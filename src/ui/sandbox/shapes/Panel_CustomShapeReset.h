#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

// Makes a custom shape a regular polygon again. Empty so far.
class Panel_CustomShapeReset : public engine::Component {
    FIELDS(Panel_CustomShapeReset)
    void Close() { Object().SetActive(false); }
};
