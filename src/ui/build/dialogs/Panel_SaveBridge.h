#pragma once

#include "engine/scene/Component.h"

class Panel_FileLoader;

// Saves the bridge into a new slot or over an old one.
class Panel_SaveBridge : public engine::Component {
    FIELDS(Panel_SaveBridge)
    engine::Ref<Panel_FileLoader> m_FileLoader;

    void RefreshSelectedSlotAfterDelete();
};
