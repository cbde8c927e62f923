#pragma once

#include "engine/ui/Element.h"
#include "engine/ui/Listeners.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Widget.h"

namespace engine {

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

// A window onto content that is higher than itself, moved by wheel, finger and bar. The content is anchored
// to the window's upper edge; its y grows as it scrolls down.
class ScrollView : public Widget, public WheelListener, public DragListener {
    FIELDS(ScrollView)
  public:
    float m_WheelStep = 56.0f;

    Element* Content() const;
    float VerticalPosition() const;  // 1 at the top, 0 at the bottom
    void SetVerticalPosition(float position);
    void ScrollToTop() { SetVerticalPosition(1.0f); }
    void ScrollTo(const Element& element);  // only as far as it takes to see all of it
    bool IsLongerThanWindow() const { return Overhang() > 0.5f; }

    void Created() override;
    void LateUpdate() override;
    void WheelTurned(float notches) override;
    void DragStarted(PointerEvent& event) override;
    void Dragged(PointerEvent& event) override;
    void DragEnded(PointerEvent& event) override;

  private:
    const Element& Window() const;
    float Overhang() const;
    void MoveTo(float y);

    mutable Ref<Element> m_Content;  // when the file names none, the child "Content"
    Ref<Element> m_Window;           // its own element when there is none
    Ref<ScrollBar> m_Bar;            // shown only when there is something to scroll
    float m_Speed = 0.0f;            // units per second
    bool m_IsDragged = false;
};

}  // namespace engine
