/*
 * Keeps the volume, mute, pause and solo state of the named buses and turns it into one volume for
 * each bus of the Mixer, which knows buses only by index. The names come from the mixer settings
 * and get their indices in the constructor. Apply() calculates the volume from all the state kept
 * here, so one reason for silence can end while another stays in force. Snapshots go straight to
 * the mixer's filters and are not remembered here.
 */
#include "engine/sound/Buses.h"

#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/sound/Mixer.h"

namespace engine {
namespace {

// One entry of "buses" in content/mixer.json.
struct BusSettings {
    FIELDS(BusSettings)
    std::string name;
    std::vector<std::string> values;  // names of the mixer values that change its volume
};

struct MixerSettings {
    FIELDS(MixerSettings)
    std::vector<BusSettings> buses;
    // For each snapshot, the cutoff frequency of the buses' low-pass filters.
    std::map<std::string, std::map<std::string, float>> snapshots;
};

// Loaded at the first call and then kept. The fallback replaces the settings as a whole, so if the
// file lists no buses, its snapshots don't count either.
const MixerSettings& Settings() {
    static const std::shared_ptr<const MixerSettings> settings = LoadAsset<MixerSettings>("mixer");
    // Even without the file there is one bus, because each voice needs one.
    static const MixerSettings none{{{"Interface", {}}}, {}};
    return settings && !settings->buses.empty() ? *settings : none;
}

// -80 decibels and less are silence.
float FromDecibels(float level) {
    // For example, -20 decibels give 10^-1 = 0.1, and 0 decibels give 1.
    return level <= -80.0f ? 0.0f : Pow(10.0f, level / 20.0f);
}

}  // namespace

FIELDS_OF(BusSettings, name, values)
FIELDS_OF(MixerSettings, buses, snapshots)

Buses::Buses(Mixer& mixer) : m_Mixer(mixer) {
    // The order in the settings decides the index of each bus, here and in the mixer. Values start
    // at 0 decibels, which is a factor of 1.
    for (const BusSettings& bus : Settings().buses) {
        m_Buses.push_back({.name = bus.name, .values = bus.values});
        for (const std::string& valueName : bus.values) m_Values[valueName] = 0.0f;
    }
    m_Mixer.SetBusCount(m_Buses.size());
}

int Buses::Find(std::string_view name) const {
    for (size_t i = 0; i < m_Buses.size(); i++)
        if (m_Buses[i].name == name) return static_cast<int>(i);
    return -1;
}

void Buses::Apply(size_t index, float seconds) {
    const Bus& bus = m_Buses[index];
    const bool isSilencedBySolo = m_Solo >= 0 && m_Solo != static_cast<int>(index);
    float volume = bus.isMuted || bus.isPaused || isSilencedBySolo ? 0.0f : bus.volume;
    // The factors multiply: a volume of 0.5 with values of -20 and 0 decibels becomes 0.5 * 0.1 *
    // 1 = 0.05.
    for (const std::string& valueName : bus.values) volume *= FromDecibels(m_Values[valueName]);
    m_Mixer.SetBusVolume(static_cast<int>(index), volume, seconds);
    // The mixer goes on with a paused bus while its volume is above 0, so the fade set just before
    // is still heard.
    m_Mixer.PauseBus(static_cast<int>(index), bus.isPaused);
}

// The change is stored even if the bus is silent at the moment. A volume set while it is muted is
// heard once it is unmuted.
template <class Change>
void Buses::ChangeBus(std::string_view name, float seconds, Change change) {
    const int index = Find(name);
    if (index < 0) return;
    change(m_Buses[static_cast<size_t>(index)]);
    Apply(static_cast<size_t>(index), seconds);
}

// Muting and pausing fade within a fraction of a second, because a sudden end would click.
void Buses::Mute(std::string_view name, bool muted) {
    ChangeBus(name, 0.02f, [=](Bus& bus) { bus.isMuted = muted; });
}
void Buses::Pause(std::string_view name, bool paused) {
    ChangeBus(name, 0.1f, [=](Bus& bus) { bus.isPaused = paused; });
}
void Buses::SetVolume(std::string_view name, float volume, float seconds) {
    ChangeBus(name, seconds, [=](Bus& bus) { bus.volume = volume; });
}

bool Buses::Solo(std::string_view name) {
    m_Solo = Find(name);
    for (size_t i = 0; i < m_Buses.size(); i++) Apply(i, 0.0f);
    return m_Solo >= 0;
}

std::optional<float> Buses::Value(std::string_view name) const {
    const auto known = m_Values.find(name);
    return known == m_Values.end() ? std::nullopt : std::optional(known->second);
}

bool Buses::SetValue(std::string_view name, float decibels) {
    const auto known = m_Values.find(name);
    if (known == m_Values.end()) return false;
    known->second = decibels;
    for (size_t i = 0; i < m_Buses.size(); i++) Apply(i, 0.0f);
    return true;
}

bool Buses::ChangeSnapshot(const std::string& name, float seconds) {
    const auto known = Settings().snapshots.find(name);
    if (known == Settings().snapshots.end()) return false;
    // Buses that the snapshot doesn't list keep their present filter.
    for (const auto& [bus, cutoff] : known->second)
        if (const int index = Find(bus); index >= 0) m_Mixer.SetBusLowPass(index, cutoff, seconds);
    return true;
}

}  // namespace engine
