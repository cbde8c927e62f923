#pragma once

#include <algorithm>
#include <vector>

#include "bridge/tools/Grip.h"
#include "engine/scene/Ref.h"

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

// The place of the selected handle among all handles of an object. Undo creates new handles, and the one in
// the same place is then selected. To be reset when the player selects another handle, or none.
class HandlePlace {
  public:
    // Returns the handle that should be selected, or null.
    template <class Kind, class Handle>
    Handle* Follow(const std::vector<engine::Ref<Kind>>& handles, Handle* selected) {
        const auto found = std::find(handles.begin(), handles.end(), selected);
        if (found == handles.end())
            return !handles.empty() && handles.size() == m_NumHandles ? handles[m_Index].Get() : nullptr;
        m_Index = static_cast<size_t>(found - handles.begin());
        m_NumHandles = handles.size();
        return selected;
    }

  private:
    size_t m_Index = 0, m_NumHandles = 0;
};
