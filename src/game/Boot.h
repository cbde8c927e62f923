#pragma once

#include <memory>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace engine {
class Label;
struct SceneLoad;
}  // namespace engine

// The component of the first scene. It waits until no other instance of the game uses the player's files,
// signs the player in, and loads the main scene in the background. The main scene takes over once it is
// loaded and the profile has been read.
class Boot : public engine::Component {
    FIELDS(Boot)
    static constexpr const char* SCENE = "Boot";
    static constexpr const char* MAIN_SCENE = "AlwaysLoaded";
    static constexpr float FREQUENCY = 3.0f;  // of the label's pulse, in radians per second
    static constexpr int LOW_MEMORY_MEGABYTES = 1500;
    static constexpr int MAX_RES_WHEN_LOW_MEMORY = 1280;
    static constexpr int BOOT_TIMEOUT_SECONDS = 60;
    static constexpr engine::Color m_LoadTextTransparentColor = engine::Color::White().WithAlpha(0.15f);

    engine::Ref<engine::Label> m_LoadingStatusText;

    void Created() override;
    void Update() override;

    static void CapResolutionWhenLowOnMemory();

  private:
    void Pulse();
    void SkipMostFrames();
    void StartMainScene();

    float m_BootStartTime = 0.0f;
    float m_Theta = 0.0f;
    double m_LastFrameShownTime = 0.0;
    bool m_WasLastFrameShown = true;
    bool m_Initialized = false;
    std::shared_ptr<engine::SceneLoad> m_MainScene;
};
