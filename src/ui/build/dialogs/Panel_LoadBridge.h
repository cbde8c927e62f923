#pragma once

#include "engine/scene/Component.h"

class Panel_FileLoader;

// Loads one of the bridges saved for this level.
class Panel_LoadBridge : public engine::Component {
    FIELDS(Panel_LoadBridge)
    engine::Ref<Panel_FileLoader> m_FileLoader;

    void RefreshSelectedSlotAfterDelete();
};
