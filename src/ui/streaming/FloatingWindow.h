#pragma once

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class Element;
}

// A window that the streamer drags to where it hides the least. It hangs from the middle of the canvas's
// upper edge: its position is that of the middle of its own upper edge, in canvas units.
class FloatingWindow : public engine::Component {
    FIELDS(FloatingWindow)
    engine::Ref<engine::Element> m_PanelRectTransform;
    float m_VerticalBuffer = 0.0f;  // kept free above it

    bool IsMoving() const { return m_MovingPanel; }
    void ClearWindowMovement() { m_MovingPanel = false; }
    bool PanelMoved() const;  // by a whole unit, since the last drag began

    void Enabled() override;

  protected:
    // A press on a widget with a component of the handle's type begins a drag. The release writes where it
    // ended to the profile's setting.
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
