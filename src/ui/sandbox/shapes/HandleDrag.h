#pragma once

#include "bridge/tools/Grip.h"

// Carries a handle of the level along with the pointer, held where it was grabbed.
class HandleDrag {
  public:
    static bool LevelWasPressed();  // in this frame, and not on the interface
    static bool IsOver();           // released, or two fingers pinch

    void Start(engine::Vector3 handlePosition);
    void TakeBack();  // to where it was
    void Stop() { m_IsActive = false; }
    bool IsActive() const { return m_IsActive; }
    bool PointerHasMoved() { return m_Grip.Drags(); }  // at any time since the start
    engine::Vector3 Target() const;                    // in the level's plane

  private:
    Grip m_Grip;
    bool m_IsActive = false;
};
