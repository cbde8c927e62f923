#pragma once

#include <algorithm>
#include <map>
#include <vector>

#include "bridge/tools/PointerDrag.h"
#include "engine/scene/Ref.h"

// Drags a handle of a ramp or custom shape with the pointer. Used by the panels that edit their outlines.
class HandleDrag {
  public:
    static bool HasPressBegun();  // true in the frame in which a press in the level begins
    static bool HasPressEnded();  // true when the button is released or a pinch begins

    void Start(engine::Vector3 handlePosition);
    void Cancel();  // cancels the drag and moves the handle back
    void Stop() { m_IsActive = false; }
    bool IsActive() const { return m_IsActive; }
    bool PointerHasMoved() { return m_Drag.HasMoved(); }  // stays true if the pointer returns
    engine::Vector3 Target() const;                       // where the handle should be now, with z = 0

  private:
    PointerDrag m_Drag;
    bool m_IsActive = false;
};

// Remembers the selected handle of an object. Undo creates new handles, and may add or remove one. It then
// selects the handle that was selected when the object last had so many. To be reset when the player selects
// none.
class SelectedHandleTracker {
  public:
    // Returns the handle that should be selected, or null.
    template <class Kind, class Handle>
    Handle* FindSelected(const std::vector<engine::Ref<Kind>>& handles, Handle* selected) {
        const size_t count = handles.size();
        const auto found = std::find(handles.begin(), handles.end(), selected);
        if (found == handles.end() && count == m_CountAfterDelete) return nullptr;
        m_CountAfterDelete = 0;
        if (found != handles.end()) {
            m_Count = count;
            m_Indices[count] = static_cast<size_t>(found - handles.begin());
        }
        const auto index = m_Indices.find(count);
        return index == m_Indices.end() ? nullptr : handles[index->second].Get();
    }
    // To be called when the player deletes the selected handle. Then none is selected, until undo.
    void OnDelete() { m_CountAfterDelete = m_Count - 1; }

  private:
    std::map<size_t, size_t> m_Indices;  // of the selected handle, by the number of handles
    size_t m_Count = 0;                  // when a handle was last selected
    size_t m_CountAfterDelete = 0;       // 0 if the last change was no deletion
};
