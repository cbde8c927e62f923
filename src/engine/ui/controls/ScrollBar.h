#pragma once

#include "engine/ui/Listeners.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Widget.h"

namespace engine {

class Element;

// The handle beside something longer than its window.
class ScrollBar : public Widget, public PressListener, public DragListener {
    FIELDS(ScrollBar)
  public:
    Listeners<float> m_OnMove;

    // 1 is the top. The size is the share of the whole that can be seen.
    void Show(float position, float size);
    float Position() const { return m_Position; }
    float Size() const { return m_Size; }
    bool IsDragged() const { return m_IsDragged; }

    void PointerDown(PointerEvent& event) override;
    void PointerUp(PointerEvent&) override { m_IsDragged = false; }
    void Dragged(PointerEvent& event) override;
    float DragThreshold() const override { return 0.0f; }
    void Disabled() override { m_IsDragged = false; }

  private:
    float ShareAt(Vector2 pixels) const;

    Ref<Element> m_Handle;
    float m_Position = 1.0f;
    float m_Size = 1.0f;
    float m_Grip = 0.0f;  // where on the handle the pointer holds it
    bool m_IsDragged = false;
};

}  // namespace engine
