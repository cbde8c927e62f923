#pragma once

#include "engine/ui/Listeners.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Widget.h"

namespace engine {

class Element;

// A vertical bar with a handle, beside content that is higher than its window.
class ScrollBar : public Widget, public PressListener, public DragListener {
    FIELDS(ScrollBar)
  public:
    // Called with the new position when the player moves the handle. The owner of the bar then calls Show().
    Listeners<float> m_OnMove;

    // `position` is 1 at the top and 0 at the bottom. `size` is the visible share of the content.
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
    float FractionAt(Vector2 pixels) const;

    Ref<Element> m_Handle;
    float m_Position = 1.0f;
    float m_Size = 1.0f;
    // The distance from the handle's lower end to the pointer that drags it, as a share of the track.
    float m_GrabOffset = 0.0f;
    bool m_IsDragged = false;
};

}  // namespace engine
