#pragma once

#include "engine/scene/Component.h"

// The tab of the developers' tools, which players never see. Empty so far.
class Panel_SettingsDev : public engine::Component {
    FIELDS(Panel_SettingsDev)
    void OnEnableManual() {}
};
