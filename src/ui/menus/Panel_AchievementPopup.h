#pragma once

#include "engine/scene/Component.h"
#include "progress/AchievementData.h"

// Tells of an achievement just earned. It doesn't show up yet.
class Panel_AchievementPopup : public engine::Component {
    FIELDS(Panel_AchievementPopup)
    void ShowAchievementPopup(AchievementData::Achievement) {}
};
