#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

// The player's ranks. Empty so far.
class Panel_MyRankings : public engine::Component {
    FIELDS(Panel_MyRankings)
    void Open(const std::string& /*levelId*/) { Object().SetActive(true); }
};
