#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

// Moves the points of a ramp's curve. Empty so far.
class Panel_SandboxEditRampSpline : public engine::Component {
    FIELDS(Panel_SandboxEditRampSpline)
    void ExitSplineEditMode() { Object().SetActive(false); }
    void ProcessDelete();
    bool IsMovingControlPoint() const { return false; }
};
