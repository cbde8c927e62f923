#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

struct Tip;

// One tip, with its picture. Empty so far.
class Panel_Tip : public engine::Component {
    FIELDS(Panel_Tip)
    void Open(const Tip&) { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }
};
