/*
 * Describes one level in the campaign menu: its texts, budget, material icons, reward toggles and
 * picture. The list code calls ShowDetails and then UpdateLevelThumbnail whenever a row gets
 * selected. ShowDetails needs the level's layout for the budget and the player's progress for the
 * rewards, while the picture falls back on one held by the current tab.
 */
#include "ui/menus/campaign/Panel_Campaign.h"

#include "bridge/MaterialAvailability.h"
#include "engine/core/Log.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "input/Bindings.h"
#include "progress/Campaign.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/campaign/Panel_CampaignTabButton.h"

// The part of Panel_Campaign that describes the selected level.

namespace {

// Switches the toggle's parent object, so that everything placed beside the toggle appears and
// disappears with it.
void ShowReward(engine::Toggle& toggle, bool isEarned, bool isChosen) {
    toggle.Object().Parent()->SetActive(isEarned);
    toggle.SetOn(isChosen);
}

}  // namespace

void Panel_Campaign::ShowDetails(const CampaignLevel& level) {
    m_LevelName->SetText(level.GetLocalizedDisplayNameWithPrefix());
    m_LevelDescription->SetText(Bindings::ReplaceTags(level.GetLocalizedDescription()));
    // The budget is part of the layout, not of CampaignLevel. ShowBudget gets a pointer into this
    // local object, so it must not keep it; a layout that can't be loaded is passed on as null.
    const SandboxLayout::Layout layout = SandboxLayout::Load(Campaign::GetLevelsPath(), level.m_Filename);
    ShowBudget(layout ? &layout->m_Budget : nullptr);

    const CampaignProgress& progress = Campaign::m_CampaignProgress;
    // The first reward asks for a finish under budget, the second for one that is also without
    // breaks. Whether a toggle is on comes from the level itself, not from the progress.
    ShowReward(*m_UnlimitedBudgetToggle, progress.HasCompletedLevelUnderBudget(level.m_Id),
               level.m_UnlimitedBudget);
    ShowReward(*m_UnlimitedMaterialToggle, progress.HasCompletedLevelUnderBudgetNoBreaks(level.m_Id),
               level.m_UnlimitedMaterial);
}

// Null empties the text and hides all seven icons, so nothing of the previously selected level
// stays visible.
void Panel_Campaign::ShowBudget(const BudgetProxy* budget) {
    m_LevelBudget->SetText(
        budget ? Localize::Get("UI_BUDGET_COLON") + " " + Utils::FormatCash(budget->m_CashBudget) : "");
    using enum BridgeMaterialType;
    m_RoadIcon->SetActive(budget && IsMaterialAvailable(ROAD, *budget));
    m_WoodIcon->SetActive(budget && IsMaterialAvailable(WOOD, *budget));
    m_SteelIcon->SetActive(budget && IsMaterialAvailable(STEEL, *budget));
    m_HydraulicIcon->SetActive(budget && IsMaterialAvailable(HYDRAULICS, *budget));
    m_RopeIcon->SetActive(budget && IsMaterialAvailable(ROPE, *budget));
    m_CableIcon->SetActive(budget && IsMaterialAvailable(CABLE, *budget));
    m_SpringIcon->SetActive(budget && IsMaterialAvailable(SPRING, *budget));
}

// m_CurrentTab must be set before this is called, because it supplies the replacement when the
// level's own picture can't be loaded.
void Panel_Campaign::UpdateLevelThumbnail(const CampaignLevel& level) {
    const std::string name = level.GetThumbnailName();
    m_PreloadedImage->m_Picture = engine::Picture::Load(name);
    if (!m_PreloadedImage->m_Picture) {
        engine::LogInfo("Failed to read thumbnail from " + name);
        m_PreloadedImage->m_Picture = m_CurrentTab->m_FallbackThumbnail;
    }
    SetShown(*m_PreloadedImage, true);
    SetShown(*m_RawImage, false);
}

// Nothing calls this at present.
void Panel_Campaign::ShowAutoSavePreview(const CampaignLevel& level) {
    const std::string directory = BridgeSaveSlots::GetDirectoryForLayout(level.m_Filename);
    const auto slot = BridgeSaveSlots::LoadSlot(
        directory, BridgeSaveSlots::GetReservedSlotFilename(directory, ReservedSlot::AUTOSAVE));
    const auto texture = slot ? engine::Texture::FromPng(slot->m_Thumb) : nullptr;
    if (!texture) return;
    texture->hasMipmaps = true;
    m_RawImage->m_Texture = texture;
    SetShown(*m_RawImage, true);
}
