/*
 * Keeps an on/off state and shows it as a picture. Toggle(), Duck(), UnDuck() and, once Created()
 * has run, Turn() end in RefreshImage(), which works out picture and mark afresh from m_State and
 * m_Ducked. A press changes no state here: it only invokes m_PointerDownEvent and leaves the
 * switching to its listeners.
 */
#include "ui/widgets/TwoStateButton.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Picture.h"
#include "engine/ui/controls/Button.h"

FIELDS_OF(TwoStateButton, m_Button, m_Image, m_SpriteOff, m_SpriteOn, m_StartState, Optional, m_DuckImage,
          m_SelectedMark)

void TwoStateButton::Created() {
    m_State = m_StartState;
    m_Initialized = true;
}

void TwoStateButton::Turn(ButtonState state) {
    if (!m_Initialized) {
        m_StartState = state;
        return;
    }
    m_State = state;
    RefreshImage();
}

void TwoStateButton::Toggle() {
    m_State = IsOn() ? ButtonState::OFF : ButtonState::ON;
    RefreshImage();
}

void TwoStateButton::RefreshImage() {
    m_Image->m_Picture = IsOn() ? m_SpriteOn : m_SpriteOff;
    if (m_SelectedMark) m_SelectedMark->SetActive(IsOn() && !m_Ducked);
}

void TwoStateButton::Duck() {
    // Without a duck image m_Ducked stays false, so UnDuck() can use the image unchecked.
    if (m_Ducked || !m_DuckImage) return;
    SetAlpha(0.5f);
    m_DuckImage->Object().SetActive(true);
    m_Ducked = true;
    RefreshImage();
}

void TwoStateButton::UnDuck() {
    if (!m_Ducked) return;
    SetAlpha(1.0f);
    m_DuckImage->Object().SetActive(false);
    m_Ducked = false;
    RefreshImage();
}

void TwoStateButton::SetAlpha(float alpha) {
    m_Image->m_Color.a = alpha;
}

void TwoStateButton::PointerDown(engine::PointerEvent& event) {
    // Clicked() tests for the opposite, so one press doesn't invoke the event twice.
    if (!event.isFinger) Press();
}

void TwoStateButton::Clicked(engine::PointerEvent& event) {
    if (event.isFinger) Press();
}

void TwoStateButton::Press() {
    if (!m_Button || m_Button->IsInteractable()) m_PointerDownEvent.Invoke();
}
