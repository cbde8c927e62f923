/*
 * Switches the symbol between its two pictures, either at rest or with an animation that enlarges
 * and fades it. The static calls stop a running animation, and the animated ones restart it from
 * the beginning. Update then advances the progress from 0 to 1, and ShowFading turns it into scale
 * and color.
 */
#include "ui/online/gallery/PlayReplayButton.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Image.h"
#include "engine/ui/Picture.h"
#include "engine/ui/controls/Button.h"

FIELDS_OF(PlayReplayButton, m_Button, m_Background, m_Icon, m_PlaySprite, m_PauseSprite)

void PlayReplayButton::Update() {
    if (!m_IsAnimating) return;
    constexpr float Tolerance = 1e-5f;  // rounding error of the summed frame times
    m_AnimationElapsedSeconds += engine::Time::UnscaledFrameTime();
    m_IsAnimating = m_AnimationElapsedSeconds < ANIMATION_DURATION_SECONDS - Tolerance;
    // The last frame uses exactly 1, so the symbol ends fully transparent however long that frame
    // was.
    ShowFading(m_IsAnimating ? m_AnimationElapsedSeconds / ANIMATION_DURATION_SECONDS : 1.0f);
}

void PlayReplayButton::DisplayPlayIconStatic() {
    m_Icon->m_Picture = m_PlaySprite;
    SetDefaultColorAndScale();
}

void PlayReplayButton::DisplayPauseIconStatic() {
    m_Icon->m_Picture = m_PauseSprite;
    SetDefaultColorAndScale();
}

void PlayReplayButton::DoPlayIconAnimation() {
    m_Icon->m_Picture = m_PlaySprite;
    StartAnimation();
}

void PlayReplayButton::DoPauseIconAnimation() {
    m_Icon->m_Picture = m_PauseSprite;
    StartAnimation();
}

void PlayReplayButton::StartAnimation() {
    // Must come first, because it also clears `m_IsAnimating`.
    SetDefaultColorAndScale();
    m_IsAnimating = true;
    m_AnimationElapsedSeconds = 0.0f;
}

void PlayReplayButton::SetDefaultColorAndScale() {
    m_IsAnimating = false;
    ShowFading(0.0f);
}

void PlayReplayButton::ShowFading(float progress) {
    // Halfway, after 0.175 of 0.35 seconds, the progress is 0.5 and the scale 1.5.
    const engine::Vector3 scale = engine::Lerp(DEFAULT_SCALE, TARGET_SCALE, progress);
    m_Background->GetTransform().SetLocalScale(scale);
    m_Icon->GetTransform().SetLocalScale(scale);
    m_Background->m_Color = engine::Lerp(DEFAULT_BACKGROUND_COLOR, TARGET_BACKGROUND_COLOR, progress);
    m_Icon->m_Color = engine::Lerp(DEFAULT_ICON_COLOR, TARGET_ICON_COLOR, progress);
}
