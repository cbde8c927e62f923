#pragma once

#include "engine/scene/Component.h"

struct KeloTwitchAutoSave;

// The list of the streamer's own bridges that were put aside. It has no rows yet.
class Panel_KeloTwitchMain_History : public engine::Component {
    FIELDS(Panel_KeloTwitchMain_History)

    void SelectAutoSave(const KeloTwitchAutoSave&) {}
};
