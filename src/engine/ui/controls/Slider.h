#pragma once

#include "engine/ui/Element.h"
#include "engine/ui/Listeners.h"
#include "engine/ui/controls/Control.h"

namespace engine {

// Lets the player choose a number by dragging a handle or by clicking on its track.
class Slider : public Control, public DragListener {
    FIELDS(Slider)
  public:
    Listeners<float> m_OnChange;  // called only if the value has really changed, by the player or by code

    float Value() const { return m_Value; }
    void SetValue(float value);
    float Min() const { return m_Min; }
    float Max() const { return m_Max; }
    void SetLimits(float min, float max);  // also moves the value into these limits

    void Created() override { ShowValue(); }
    void PointerDown(PointerEvent& event) override;
    void PointerUp(PointerEvent& event) override;
    void PressCancelled() override { SetValue(m_ValueBeforePress); }
    void Dragged(PointerEvent& event) override;
    float DragThreshold() const override { return 0.0f; }
    bool AcceptsDrag(Vector2 offset) const override;

  private:
    void SetFromPointer(const PointerEvent& event);
    void ShowValue();

    float m_Min = 0.0f;
    float m_Max = 1.0f;
    float m_Value = 0.0f;
    float m_ValueBeforePress = 0.0f;
    bool m_IsInteger = false;
    Ref<Element> m_Handle;  // m_Handle and m_Fill move within their parent
    Ref<Element> m_Fill;
};

}  // namespace engine
