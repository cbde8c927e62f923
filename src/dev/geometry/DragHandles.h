#pragma once

#include "dev/drawing/Gizmo.h"

// Lets the mouse drag all objects below this one that have the tag "Handle".
class DragHandles : public Gizmo {
    FIELDS(DragHandles)
    void Update() override;
    void OnDrawGizmos() override;

  private:
    engine::Ref<engine::SceneObject> m_Held;
};
