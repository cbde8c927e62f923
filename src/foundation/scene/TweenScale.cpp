/*
 * Animates the local scale of an object towards a target, after stopping the previous run of the
 * same component.
 */
#include "foundation/scene/TweenScale.h"

#include "engine/content/FieldValues.h"

using engine::Vector3;

FIELDS_OF(TweenScale, m_ScaleTo, m_Delay, m_Time, m_EaseType, m_LoopType, m_PlayOnEnable)

void TweenScale::Created() {
    m_OriginalScale = GetTransform().LocalScale();
    m_Awake = true;
}

void TweenScale::Enabled() {
    if (m_PlayOnEnable) Play();
}

void TweenScale::Play() {
    Start(m_ScaleTo);
}
void TweenScale::PlayReverse() {
    Start(m_OriginalScale);
}
void TweenScale::Stop() {
    engine::StopTweens(this, 0);
}

void TweenScale::Reset() {
    if (m_Awake) GetTransform().SetLocalScale(m_OriginalScale);
}

void TweenScale::Start(Vector3 target) {
    Stop();
    // Read once for the whole run: from a current scale of 1 to a target of 2, t = 0.5 gives 1.5.
    const Vector3 start = GetTransform().LocalScale();
    engine::Tween(this, 0, {m_Time, m_Delay, m_EaseType, m_LoopType},
                  [=, this](float t) { GetTransform().SetLocalScale(LerpUnclamped(start, target, t)); });
}
