/*
 * Holds the start and end looks of the symbol and the state of its animation, which runs between
 * them. Callers choose a picture through one of the Display or Do methods, and Update carries on
 * from there.
 */
#pragma once

#include <memory>

#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Button;
class Image;
struct Picture;
}  // namespace engine

// The large symbol over a replay. When the replay starts or pauses, the symbol grows and fades, in real time.
class PlayReplayButton : public engine::Component {
    FIELDS(PlayReplayButton)
    static constexpr float ANIMATION_DURATION_SECONDS = 0.35f;
    static constexpr engine::Color DEFAULT_BACKGROUND_COLOR{0.0f, 0.0f, 0.0f, 0.7843f};
    static constexpr engine::Color DEFAULT_ICON_COLOR{1.0f, 1.0f, 1.0f, 1.0f};
    // The targets differ from the defaults only in alpha, so the symbol fades without changing its
    // hue.
    static constexpr engine::Color TARGET_BACKGROUND_COLOR{0.0f, 0.0f, 0.0f, 0.0f};
    static constexpr engine::Color TARGET_ICON_COLOR{1.0f, 1.0f, 1.0f, 0.0f};
    static constexpr engine::Vector3 DEFAULT_SCALE{1.0f, 1.0f, 1.0f};
    static constexpr engine::Vector3 TARGET_SCALE{2.0f, 2.0f, 1.0f};

    engine::Ref<engine::Button> m_Button;
    engine::Ref<engine::Image> m_Background, m_Icon;
    std::shared_ptr<const engine::Picture> m_PlaySprite, m_PauseSprite;

    void Update() override;

    void DisplayPlayIconStatic();
    void DisplayPauseIconStatic();
    void DoPlayIconAnimation();
    void DoPauseIconAnimation();
    // Keeps the current picture, so the Do methods set theirs before they call it.
    void StartAnimation();

  private:
    void SetDefaultColorAndScale();
    void ShowFading(float progress);

    // Cleared at the end of the animation, after which Update leaves the symbol as it is.
    bool m_IsAnimating = false;
    float m_AnimationElapsedSeconds = 0.0f;
};
