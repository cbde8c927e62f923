#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Mixer;

// Groups of sounds that are muted, paused or turned down together, as listed in content/mixer.json. Except
// for Solo, calls with an unknown name do nothing.
class Buses {
  public:
    explicit Buses(Mixer& mixer);

    int Find(std::string_view name) const;  // index in the mixer, or -1
    void Mute(std::string_view name, bool muted);
    void Pause(std::string_view name, bool paused);
    void SetVolume(std::string_view name, float volume, float seconds);
    // Silences all other buses. An unknown name makes all buses audible again and returns false.
    bool Solo(std::string_view name);

    // Mixer values are volumes in decibels. One value can affect several buses.
    std::optional<float> Value(std::string_view name) const;
    bool SetValue(std::string_view name, float decibels);
    // Changes the buses' low-pass filters to those of a snapshot.
    bool ChangeSnapshot(const std::string& name, float seconds);

  private:
    struct Bus {
        std::string name{};
        std::vector<std::string> values{};
        float volume = 1.0f;
        bool isMuted = false;
        bool isPaused = false;
    };
    template <class Change>
    void ChangeBus(std::string_view name, float seconds, Change change);
    void Apply(size_t index, float seconds);

    Mixer& m_Mixer;
    std::vector<Bus> m_Buses;
    int m_Solo = -1;  // index of the only audible bus, or -1 if all are audible
    std::map<std::string, float, std::less<>> m_Values;
};

}  // namespace engine
