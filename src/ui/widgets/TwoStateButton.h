#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "engine/ui/Listeners.h"
#include "engine/ui/Pointer.h"

namespace engine {
class Button;
class Image;
struct Picture;
}  // namespace engine

enum class ButtonState { OFF, ON };

// A button with one picture for off and one for on. It can also be dimmed (ducked). Its owner decides what a
// press does.
class TwoStateButton : public engine::Component, public engine::PressListener, public engine::ClickListener {
    FIELDS(TwoStateButton)
    engine::Ref<engine::Button> m_Button;
    engine::Ref<engine::Image> m_Image;
    engine::Ref<engine::Image> m_DuckImage;
    engine::Ref<engine::SceneObject> m_SelectedMark;  // shown while the button is on and not ducked
    std::shared_ptr<const engine::Picture> m_SpriteOff;
    std::shared_ptr<const engine::Picture> m_SpriteOn;
    ButtonState m_StartState = ButtonState::OFF;
    // Called when a mouse button goes down on the button. With a finger it is called after the tap, because
    // until then a second finger may follow.
    engine::Listeners<> m_PointerDownEvent;

    // Before Created() was called, these set the state in which the button starts.
    void TurnOn() { Turn(ButtonState::ON); }
    void TurnOff() { Turn(ButtonState::OFF); }
    void Toggle();
    bool IsOn() const { return m_State == ButtonState::ON; }
    bool IsOff() const { return m_State == ButtonState::OFF; }

    void Duck();
    void UnDuck();
    bool IsDucked() const { return m_Ducked; }
    void SetAlpha(float alpha);

    void Created() override;
    void Enabled() override { RefreshImage(); }
    void PointerDown(engine::PointerEvent& event) override;
    void Clicked(engine::PointerEvent& event) override;

  private:
    void Turn(ButtonState state);
    void Press();
    void RefreshImage();

    ButtonState m_State = ButtonState::OFF;
    bool m_Initialized = false;
    bool m_Ducked = false;
};
