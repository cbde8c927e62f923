#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Mixer;

// The buses of content/mixer.json: each gathers sounds that are muted, paused and turned down together. Names
// that nobody knows do nothing.
class Buses {
  public:
    explicit Buses(Mixer& mixer);

    int Find(std::string_view name) const;  // its number in the mixer, or -1
    void Mute(std::string_view name, bool muted);
    void Pause(std::string_view name, bool paused);
    void SetVolume(std::string_view name, float volume, float seconds);
    bool Solo(std::string_view name);

    // In decibels; several buses can hang on one of them.
    std::optional<float> Value(std::string_view name) const;
    bool SetValue(std::string_view name, float decibels);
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
    void Apply(size_t number, float seconds);

    Mixer& m_Mixer;
    std::vector<Bus> m_Buses;
    int m_Solo = -1;  // the only one that is heard
    std::map<std::string, float, std::less<>> m_Values;
};

}  // namespace engine
