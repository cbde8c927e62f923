/*
 * Draws one campaign of the grid with its picture, names, progress and endorsements, and passes
 * clicks on to the grid. UpdateBody copies everything from m_Campaign into the widgets, so it has
 * to be called again when the campaign or its picture changes. It ends with UpdateEndorsements,
 * which OnEndorse also calls alone after a toggle. Whether the slot is selected is stored only in
 * the active state of m_SelectedObject.
 */
#include "ui/online/campaigns/WorkshopCampaignSlot.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/RawImage.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "online/campaigns/ClassicCampaigns.h"
#include "online/campaigns/WorkshopCampaign.h"
#include "online/workshop/PersistentWorkshopCampaigns.h"
#include "online/workshop/Workshop.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/online/campaigns/Panel_WorkshopCampaign.h"
#include "ui/online/campaigns/WorkshopCampaignSlotGrid.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(WorkshopCampaignSlot, m_BodyButton, m_EndorseButton, m_SelectedObject, m_DownloadedIcon, m_RawImage,
          m_NameText, m_NameTextSystemFont, m_CreatedByText, m_CreatedByTextSystemFont, m_EndorsementsText,
          m_ProgressText, m_EndorseIcon, m_ProgressBar)

void WorkshopCampaignSlot::Created() {
    Connect(*m_BodyButton, this, &WorkshopCampaignSlot::OnBody);
    Connect(*m_EndorseButton, this, &WorkshopCampaignSlot::OnEndorse);
}

void WorkshopCampaignSlot::SetSelected(bool isSelected) {
    m_SelectedObject->SetActive(isSelected);
}

bool WorkshopCampaignSlot::IsSelected() const {
    return m_SelectedObject->IsActive();
}

void WorkshopCampaignSlot::UpdateBody() {
    if (!m_Campaign) return;
    const ResponseData::Campaign& campaign = *m_Campaign;
    const bool isClassic = Panel_WorkshopCampaign::m_ShowClassicCampaigns;
    // The campaign needs at least one level, both for front() and for the division further down.
    m_RawImage->m_Texture = campaign.items.front()->m_PreviewTexture;
    // A single level whose latest payload isn't on this device is enough to hide the icon.
    m_DownloadedIcon->SetActive(!isClassic && PersistentWorkshopCampaigns::Exists(campaign.id) &&
                                WorkshopCampaign::AllLevelsHaveLatestPayloadDownloaded(&campaign));

    const std::string title =
        isClassic ? Utils::ReplaceAll(campaign.title, ClassicCampaigns::TITLE_PREFIX, "") : campaign.title;
    const std::string author = isClassic ? ClassicCampaigns::AUTHOR : campaign.ownedBy.displayName;
    GameUI::SetAndEnableText(*m_NameText, m_NameTextSystemFont, title);
    GameUI::SetAndEnableText(*m_CreatedByText, m_CreatedByTextSystemFont,
                             Localize::Get("UI_WORKSHOP_BY", author));

    const int solved = Workshop::GetNumSolvedLevelsInList(campaign.items);
    m_ProgressText->SetText(Localize::Get("UI_WORKSHOP_CAMPAIGN_PROGRESS", std::to_string(solved),
                                          std::to_string(campaign.items.size())));
    // Converted before dividing, as whole numbers would give 0 until all levels are solved. 3 of
    // 12 gives 0.25.
    m_ProgressBar->m_Fill = static_cast<float>(solved) / static_cast<float>(campaign.items.size());
    UpdateEndorsements();
}

void WorkshopCampaignSlot::UpdateEndorsements() {
    // Decided by the campaign's owner, not by the panel's mode as in UpdateBody. m_Campaign must
    // be set.
    const bool isClassic = ClassicCampaigns::IsAuthor(m_Campaign->ownedBy);
    const int count = m_Campaign->endorsments;
    SetShown(*m_EndorseButton, !isClassic);
    m_EndorsementsText->SetText(isClassic ? "" : Workshop::FormatNumEndorsements(count));
    // The player's own endorsement colours the icon only if the count is above 0, so icon and
    // number don't contradict each other.
    m_EndorseIcon->m_Color =
        Workshop::GetEndorsementIconColor(WorkshopCampaign::IsCampaignEndorsed(m_Campaign->id) && count > 0);
}

void WorkshopCampaignSlot::OnEndorse() {
    WorkshopCampaign::ToggleEndorsement(*m_Campaign);
    InterfaceAudio::Play("ui_settings_toggle");
    // Comes after the toggle because it reads the count and the endorsed state anew.
    UpdateEndorsements();
}

void WorkshopCampaignSlot::OnBody() {
    m_SlotGrid->OnSlotClicked(this);
}
