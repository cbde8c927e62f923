#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

// One tip, with its picture. Empty so far.
class Panel_Tip : public engine::Component {
    FIELDS(Panel_Tip)
    void Close() { Object().SetActive(false); }
};
