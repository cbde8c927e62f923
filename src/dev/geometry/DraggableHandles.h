#pragma once

#include "dev/drawing/Gizmo.h"

// Lets the mouse drag all objects below this one that have the tag "Handle".
class DraggableHandles : public Gizmo {
    FIELDS(DraggableHandles)
    void Update() override;
    void OnDrawGizmos() override;

  private:
    engine::Ref<engine::SceneObject> m_DraggedHandle;
};
