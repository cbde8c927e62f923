/*
 * Fills one row in two steps. UpdateSlotVisuals() sets texts, progress and background at once,
 * while UpdateImageFetch() supplies the icon later. The first has to run before the second,
 * because it stores m_Unlocked, by which the icon is chosen.
 */
#include "ui/menus/achievements/AchievementSlot.h"

#include "engine/content/FieldValues.h"
#include "engine/core/DateText.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeTime.h"
#include "progress/AchievementManager.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/menus/achievements/Panel_Achievements.h"

FIELDS_OF(AchievementSlot, m_IconImage, m_BGImage, m_ProgressFG, m_NameText, m_DescText, m_ProgressText,
          m_CompletedText, m_ProgressObject, m_BGColorIncomplete, m_BGColorComplete)

namespace {

// The time is unknown if the achievement was unlocked on another device.
std::string DescribeUnlockTime(AchievementData::Achievement achievement) {
    const auto& times = Profile::m_LocalAchievementIDsUnlockedList;
    const auto found = times.find(static_cast<int>(achievement));
    return Localize::GetDate("DATE_EARNED", found == times.end() ? engine::TicksAt1970 : found->second);
}

}  // namespace

void AchievementSlot::UpdateSlotVisuals() {
    m_NameText->SetText(AchievementData::GetLocalizedName(m_AchID));
    m_DescText->SetText(AchievementData::GetLocalizedDescription(m_AchID));

    const auto [progress, total] = AchievementManager::GetProgressValues(m_AchID);
    m_ProgressText->SetText(std::to_string(progress) + " / " + std::to_string(total));
    // Progress 3 of 12 fills a quarter. A total of 0 gives an empty bar instead of a division by
    // zero.
    m_ProgressFG->m_Fill = total > 0 ? static_cast<float>(progress) / static_cast<float>(total) : 0.0f;
    // An achievement with a single step has no partial progress to show, so its bar is hidden.
    m_ProgressObject->SetActive(total > 1);

    const bool unlocked = AchievementData::HasUnlocked(m_AchID);
    m_CompletedText->SetText(Localize::Get("UI_ACHIEVEMENT_COMPLETED_COLON") + "\n" +
                             DescribeUnlockTime(m_AchID));
    // The text was set for locked achievements too, but only an unlocked one shows it.
    m_CompletedText->Object().SetActive(unlocked);
    m_BGImage->m_Color = unlocked ? m_BGColorComplete : m_BGColorIncomplete;
    // The icon depends on the lock state, so a change makes the next UpdateImageFetch() choose
    // again.
    if (unlocked != m_Unlocked) m_HasFetchedImage = false;
    m_Unlocked = unlocked;
}

bool AchievementSlot::UpdateImageFetch() {
    if (m_HasFetchedImage) return true;
    const Panel_Achievements& panel = *GameUI::m_Instance->m_Achievements;
    const auto index = static_cast<size_t>(m_AchID);
    // An unlocked achievement beyond the end of m_UnlockedSprites falls back to its locked icon.
    // If both lists are too short, the row keeps the picture it has.
    if (m_Unlocked && index < panel.m_UnlockedSprites.size())
        m_IconImage->m_Picture = panel.m_UnlockedSprites[index];
    else if (index < panel.m_LockedSprites.size())
        m_IconImage->m_Picture = panel.m_LockedSprites[index];
    // Creates the texture now. The list does this for one row per frame, because all at once would take too
    // long.
    if (m_IconImage->m_Picture) m_IconImage->m_Picture->GetTexture();
    // Set even when there is no picture, so that a missing icon doesn't hold up the list.
    m_HasFetchedImage = true;
    return true;
}
