/*
 * Shows one world as a tab, with its name, icon, lock and progress, and passes clicks on to the
 * campaign menu. The tab stores only the world's id and looks the world up whenever it is needed.
 * Challenge mode is read anew on each call, so the menu has to call UpdateIcon and UpdateProgress
 * again after the mode changes.
 */
#include "ui/menus/campaign/Panel_CampaignTabButton.h"

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "input/PointerEvents.h"
#include "progress/CampaignWorlds.h"
#include "ui/GameUI.h"
#include "ui/menus/campaign/Panel_Campaign.h"

FIELDS_OF(Panel_CampaignTabButton, m_CampaignWorld, m_Button, m_Icon, m_Background, m_SeparatorsSelected,
          m_SeparatorUnSelected, m_SkyTint, m_Sprite, m_LockedSprite, m_FallbackThumbnail, m_NameText,
          m_ProgressText, m_ProgressBar, m_PointerEvents)

void Panel_CampaignTabButton::Created() {
    // The menu is looked up at the time of the click, so it needn't be there yet when the tab is
    // created.
    m_PointerEvents->RegisterOnClickedDelegate(
        [this] { GameUI::m_Instance->m_Campaign->OnTabButtonClicked(*this); });
    const CampaignWorld& world = World();
    m_NameText->SetKey(world.m_DisplayNameLocID);
    constexpr size_t Sky = 1;
    // A world with fewer than two colours leaves the tint as it was set up.
    if (world.m_Colors.size() > Sky) m_SkyTint->m_Color = world.m_Colors[Sky];
}

// The result of the lookup is dereferenced unchecked, so m_CampaignWorld must be the id of an
// existing world.
CampaignWorld& Panel_CampaignTabButton::World() const {
    return *CampaignWorlds::GetWorldById(m_CampaignWorld);
}

std::vector<CampaignLevel>& Panel_CampaignTabButton::Levels() const {
    return GameManager::m_ChallengeModeEnabled ? World().m_ChallengeLevels : World().m_Levels;
}

int Panel_CampaignTabButton::GetNumLevels() const {
    return static_cast<int>(Levels().size());
}

// Outside challenge mode no world counts as locked.
bool Panel_CampaignTabButton::IsWorldLocked() const {
    return GameManager::m_ChallengeModeEnabled && !World().IsChallengeModeUnlocked();
}

void Panel_CampaignTabButton::UpdateIcon() {
    m_Icon->m_Picture = IsWorldLocked() ? m_LockedSprite : m_Sprite;
}

void Panel_CampaignTabButton::UpdateProgress() {
    // Emptied first, so that a locked world, which returns on the next line, doesn't keep an old
    // fill.
    m_ProgressBar->m_Fill = 0.0f;
    if (IsWorldLocked()) return m_ProgressText->SetKey("UI_LOCKED");
    const float percent = GameManager::m_ChallengeModeEnabled ? World().GetPercentChallengesComplete()
                                                              : World().GetPercentComplete();
    // The percentage runs to 100 but the fill to 1, so 45.5 becomes 0.455.
    m_ProgressBar->m_Fill = percent / 100.0f;
    // Only the two ends, 0 and 100, are written as whole numbers; 50 still goes through the format
    // with one decimal place.
    const bool isWhole = engine::Approximately(percent, 0.0f) || engine::Approximately(percent, 100.0f);
    const std::string number =
        isWhole ? std::to_string(engine::RoundToInt(percent)) : Utils::FormatOneDecimalPlace(percent);
    m_ProgressText->SetText(Localize::Get("UI_PERCENT_COMPLETE", number));
}

void Panel_CampaignTabButton::SetSelected(bool isSelected) {
    const Panel_Campaign& menu = *GameUI::m_Instance->m_Campaign;
    m_Background->m_Color = isSelected ? menu.m_TabSelectedColor : menu.m_TabUnSelectedColor;
    m_SeparatorsSelected->SetActive(isSelected);
    m_SeparatorUnSelected->SetActive(!isSelected);
}
