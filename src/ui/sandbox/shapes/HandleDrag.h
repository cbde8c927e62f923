#pragma once

#include "bridge/tools/Grip.h"

// Drags a handle of a custom shape or ramp with the pointer. The handle keeps its distance from the pointer.
class HandleDrag {
  public:
    static bool LevelWasPressed();  // whether the level was pressed in this frame
    static bool IsOver();           // whether the button was released, or a second finger has come down

    void Start(engine::Vector3 handlePosition);
    void TakeBack();  // cancels the drag and restores the level
    void Stop() { m_IsActive = false; }
    bool IsActive() const { return m_IsActive; }
    bool PointerHasMoved() { return m_Grip.Drags(); }  // stays true when the pointer comes back
    engine::Vector3 Target() const;                    // where the handle should be now, in the level's plane

  private:
    Grip m_Grip;
    bool m_IsActive = false;
};
