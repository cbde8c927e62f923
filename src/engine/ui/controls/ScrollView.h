#pragma once

#include "engine/ui/Element.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Widget.h"

namespace engine {

class ScrollBar;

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
    void Disabled() override;
    void WheelTurned(float notches) override;
    void DragStarted(PointerEvent& event) override;
    void Dragged(PointerEvent& event) override;
    void DragEnded(PointerEvent& event) override;
    bool FollowsFinger(Vector2 way) const override;
    bool StopRolling() override;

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
