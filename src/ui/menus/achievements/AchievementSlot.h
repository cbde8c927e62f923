#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "progress/AchievementData.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

// One row of the list in Panel_Achievements.
class AchievementSlot : public engine::Component {
    FIELDS(AchievementSlot)
    engine::Ref<engine::Image> m_IconImage, m_BGImage, m_ProgressFG;
    engine::Ref<engine::Label> m_NameText, m_DescText, m_ProgressText, m_CompletedText;
    engine::Ref<engine::SceneObject> m_ProgressObject;
    engine::Color m_BGColorIncomplete, m_BGColorComplete;

    AchievementData::Achievement m_AchID{};
    bool m_Unlocked = false;  // at the last refresh

    void SetSlotID(AchievementData::Achievement achievement) { m_AchID = achievement; }
    void UpdateSlotVisuals();
    bool UpdateImageFetch();  // returns true when the icon is ready

  private:
    bool m_HasFetchedImage = false;
};
