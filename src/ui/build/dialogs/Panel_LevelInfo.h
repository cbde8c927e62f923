#pragma once

#include "engine/scene/Component.h"

// What a level asks for, before the player builds.
class Panel_LevelInfo : public engine::Component {
    FIELDS(Panel_LevelInfo)
    void Open();
    void Close();
    bool PointerIsOverPanel() const;
};
