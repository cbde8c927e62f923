#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

// The first thing the player sees. It has no entries yet.
class Panel_MainMenuNew : public engine::Component {
    FIELDS(Panel_MainMenuNew)
    void Open(bool /*instant*/) { Object().SetActive(true); }
    void Close(bool /*instant*/) { Object().SetActive(false); }
};
