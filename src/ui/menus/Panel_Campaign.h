#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

// Where the player chooses a level. It lists none yet.
class Panel_Campaign : public engine::Component {
    FIELDS(Panel_Campaign)
    void Open(const std::string& /*levelID*/) { Object().SetActive(true); }
};
