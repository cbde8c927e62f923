#pragma once

#include "engine/ui/Element.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Widget.h"

namespace engine {

class ScrollBar;

// Shows a part of content that is higher than its window. It is scrolled with the wheel, a finger or a
// ScrollBar. The content is anchored to the window's upper edge, and its y grows when it scrolls down.
class ScrollView : public Widget, public WheelListener, public DragListener {
    FIELDS(ScrollView)
  public:
    float m_WheelStep = 56.0f;  // how far one notch of the wheel scrolls

    Element* Content() const;
    float VerticalPosition() const;  // 1 at the top, 0 at the bottom
    void SetVerticalPosition(float position);
    void ScrollToTop() { SetVerticalPosition(1.0f); }
    void ScrollTo(const Element& element);  // scrolls only as far as needed to show the whole element
    bool CanScroll() const { return Overflow() > 0.5f; }

    void Created() override;
    void LateUpdate() override;
    void Disabled() override;
    void WheelTurned(float notches) override;
    void DragStarted(PointerEvent& event) override;
    void Dragged(PointerEvent& event) override;
    void DragEnded(PointerEvent& event) override;
    bool AcceptsDrag(Vector2 offset) const override;
    bool StopScrolling() override;

  private:
    const Element& Window() const;
    float Overflow() const;
    void MoveTo(float y);

    mutable Ref<Element> m_Content;  // the child "Content" if the content file names none
    Ref<Element> m_Window;           // this component's own element if null
    Ref<ScrollBar> m_Bar;            // visible only if there is something to scroll
    float m_Speed = 0.0f;            // in units per second, after a drag
    bool m_IsDragged = false;
};

}  // namespace engine
