/*
 * Animates an element's position by giving the engine a lambda to run as a tween. A run that
 * starts first stops the component's previous one, so two never compete for the element.
 */
#include "foundation/scene/TweenPosition.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Element.h"

using engine::Vector2;

FIELDS_OF(TweenPosition, m_MoveToPos, m_Delay, m_Time, m_EaseType, m_LoopType, m_PlayOnEnable)

void TweenPosition::Created() {
    m_Element = Object().Get<engine::Element>();
    m_OriginalPos = m_Element->Position();
}

void TweenPosition::Enabled() {
    if (m_PlayOnEnable) Play();
}

void TweenPosition::Play() {
    Move(m_OriginalPos, m_MoveToPos);
}
void TweenPosition::PlayReverse() {
    Move(m_MoveToPos, m_OriginalPos);
}
void TweenPosition::Stop() {
    engine::StopTweens(this, 0);
}
void TweenPosition::Reset() {
    m_Element->SetPosition(m_OriginalPos);
}

// Both ends are captured by value, so SetOriginalPosition during a run affects only later runs.
void TweenPosition::Move(Vector2 from, Vector2 to) {
    Stop();
    engine::Tween(this, 0, {m_Time, m_Delay, m_EaseType, m_LoopType},
                  [=, this](float t) { m_Element->SetPosition(LerpUnclamped(from, to, t)); });
}
