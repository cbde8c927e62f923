#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace engine {
class Label;
}
class RankSlot;

// The player's ranks in one world of the campaign.
class Panel_MyRankingsRow : public engine::Component {
    FIELDS(Panel_MyRankingsRow)
    engine::Ref<engine::Label> m_Header;
    engine::Ref<engine::SceneObject> m_SlotPrefab;
    std::vector<engine::Ref<RankSlot>> m_Slots;

    void ShowSlots(size_t count);  // creates missing slots, and hides surplus ones
};
