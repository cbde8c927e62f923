#pragma once

#include "bridge/tools/Grip.h"

// Drags a handle of a ramp or custom shape with the pointer. Used by the panels that edit their outlines.
class HandleDrag {
  public:
    static bool LevelWasPressed();  // true in the frame in which a press in the level begins
    static bool IsOver();           // true when the button is released or a pinch begins

    void Start(engine::Vector3 handlePosition);
    void TakeBack();  // cancels the drag and moves the handle back
    void Stop() { m_IsActive = false; }
    bool IsActive() const { return m_IsActive; }
    bool PointerHasMoved() { return m_Grip.Drags(); }  // stays true if the pointer returns
    engine::Vector3 Target() const;                    // where the handle should be now, with z = 0

  private:
    Grip m_Grip;
    bool m_IsActive = false;
};
