#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

// The levels of the week. Empty so far.
class Panel_WeeklyChallenges : public engine::Component {
    FIELDS(Panel_WeeklyChallenges)
    void Open(const std::string& /*itemId*/) { Object().SetActive(true); }
};
