#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

// Moves a custom shape's corners, pins and anchors. Empty so far.
class Panel_SandboxEditCustomShapeTools : public engine::Component {
    FIELDS(Panel_SandboxEditCustomShapeTools)
    void ExitCustomShapeEditToolsMode() { Object().SetActive(false); }
    bool IsMovingVert() const { return false; }
    bool IsMovingPin() const { return false; }
    bool IsMovingAnchor() const { return false; }
};
