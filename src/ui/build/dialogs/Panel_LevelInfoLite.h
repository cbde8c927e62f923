#pragma once

#include "engine/scene/Component.h"

// A level's title and stages, in the editor and during a run.
class Panel_LevelInfoLite : public engine::Component {
    FIELDS(Panel_LevelInfoLite)
    void OnCancel();
    bool PointerIsOverPanel() const;
};
