#pragma once

#include "engine/scene/Component.h"

// The tab that links a streaming account. Empty so far.
class Panel_SettingsTwitch : public engine::Component {
    FIELDS(Panel_SettingsTwitch)
    void Init() {}
    void OnEnableManual() {}
    void OnDisableManual() {}
    void UpdateManual() {}
};
