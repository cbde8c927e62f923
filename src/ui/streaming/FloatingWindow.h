#pragma once

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class Element;
}

// Base class of windows that the streamer can drag out of the way. A window's position is that of the middle
// of its upper edge, relative to the middle of the canvas's upper edge, in canvas units.
class FloatingWindow : public engine::Component {
    FIELDS(FloatingWindow)
    engine::Ref<engine::Element> m_PanelRectTransform;
    float m_VerticalBuffer = 0.0f;  // space kept free above the window

    bool IsMoving() const { return m_MovingPanel; }
    void ClearWindowMovement() { m_MovingPanel = false; }
    bool PanelMoved() const;  // by a whole unit since the last drag began

    void Enabled() override;

  protected:
    // A press on a widget with a component of the type `handle` begins a drag. At the release, the window's
    // position is stored in `setting` and the profile is saved.
    void ProcessDrag(const engine::TypeInfo& handle, engine::Vector2& setting);
    void MovePanelWithMouse();
    void ClampWindowX();
    void ClampWindowY();
    static engine::Vector2 GetCanvasSize();
    virtual float ShownHeight() const;

  private:
    bool m_MovingPanel = false;
    engine::Vector2 m_OffsetFromPointer;  // pixels
    engine::Vector2 m_AchoredPosWhenStartMoving;
};
