#include "ui/menus/achievements/Panel_Achievements.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "progress/AchievementManager.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/MenuKeys.h"
#include "ui/menus/achievements/AchievementSlot.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_Achievements, MenuWindow, m_LoadingOverlay, m_HideDuringLoad, m_DividerObject,
                  m_OfflineObject, m_AchievementSlotPrefab, m_ContentRectTransform, m_NumCompleteText,
                  m_CancelButton, m_LockedSprites, m_UnlockedSprites)

namespace {

bool IsListed(AchievementData::Achievement achievement) {
    using enum AchievementData::Achievement;
    switch (achievement) {
        // These three can't be earned in this edition.
        case ShareReplay:
        case BeatLevel_Workshop:
        case BeatCampaign_Workshop:
            return false;
        // These two would reveal the secret world.
        case Steampunk_Complete:
        case Steampunk_UnderBudgetNoBreaks:
            return AchievementData::HasUnlocked(achievement) || GameManager::IsSecretWorldUnlocked();
        default:
            return true;
    }
}

}  // namespace

void Panel_Achievements::Created() {
    ConnectEntry(*m_CancelButton, &Panel_Achievements::Close);
}

void Panel_Achievements::Open() {
    // If the window is still fading out, deactivate it first, so that Opened() is called again and closes the
    // campaign menu.
    if (IsClosing()) Object().SetActive(false);
    FadeIn();
}

void Panel_Achievements::Opened() {
    m_OfflineObject->SetActive(false);  // in this edition, the list never needs the web
    m_LoadingOverlay->SetActive(true);
    m_HideDuringLoad->SetActive(false);
    AchievementManager::UpdateLevelCompletionStats();  // the progress may have been reset or merged
    UpdateList();
    for (const auto& slot : m_AchievementSlots) slot->UpdateSlotVisuals();
    if (Panel_Campaign& campaign = *GameUI::m_Instance->m_Campaign; IsShown(campaign)) campaign.Close();
    m_ImageFetchIndex = 0;
}

// Adds and removes rows so that they match IsListed. New rows go to the end, which is right: only the last
// achievements, those of the secret world, ever change.
void Panel_Achievements::UpdateList() {
    std::erase_if(m_AchievementSlots, [](AchievementSlot* slot) {
        if (IsListed(slot->m_AchID)) return false;
        slot->Object().Discard();
        return true;
    });
    for (int index = 0; index < AchievementData::NUM_ACHIEVEMENTS; index++) {
        const auto achievement = static_cast<AchievementData::Achievement>(index);
        if (!IsListed(achievement) || std::ranges::count(m_AchievementSlots, achievement,
                                                         [](const auto& slot) { return slot->m_AchID; }))
            continue;
        auto& row = engine::SceneObject::Copy(*m_AchievementSlotPrefab, m_ContentRectTransform);
        m_AchievementSlots.emplace_back(row.Get<AchievementSlot>())->SetSlotID(achievement);
    }
}

void Panel_Achievements::Close() {
    InterfaceAudio::Play("ui_menu_cancel");
    GameUI::m_Instance->m_Campaign->Open(Profile::m_LastLoadedCampaignLevelId);
    FadeOut();
}

void Panel_Achievements::Update() {
    if (ReadsKeys() && MenuKeys::Cancels()) Close();
    FetchNextImage();
}

void Panel_Achievements::FetchNextImage() {
    const size_t count = m_AchievementSlots.size();
    if (m_ImageFetchIndex < count && m_AchievementSlots[m_ImageFetchIndex]->UpdateImageFetch())
        m_ImageFetchIndex++;
    if (m_ImageFetchIndex == count && m_LoadingOverlay->IsActive()) ShowList();
}

void Panel_Achievements::ShowList() {
    m_LoadingOverlay->SetActive(false);
    m_HideDuringLoad->SetActive(true);
    m_DividerObject->SetActive(false);  // not used in this edition
    const auto unlocked =
        std::ranges::count_if(m_AchievementSlots, [](const auto& slot) { return slot->m_Unlocked; });
    m_NumCompleteText->SetText(Localize::Get("UI_ACHIEVEMENTS_UNLOCKED", std::to_string(unlocked),
                                             std::to_string(m_AchievementSlots.size())));
}
