/*
 * Shows one level and keeps its tile up to date. UpdateFooter writes the texts that change rarely,
 * while Update reads the icons, picture and endorsements afresh from m_Item and the workshop's
 * lists. Clicks on the body go to the grid that made the tile.
 */
#include "ui/online/workshop/WorkshopItemSlot.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/RawImage.h"
#include "foundation/Localize.h"
#include "input/PointerEvents.h"
#include "online/campaigns/ClassicCampaigns.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"
#include "ui/online/workshop/WorkshopSlotGrid.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(WorkshopItemSlot, m_RawImage, m_PointerEvents, m_BodyButton, m_EndorseButton, m_Border,
          m_DownloadedIcon, m_WinIcon, m_NameText, m_CreatedByText, m_EndorsementsText, m_EndorseIcon)

void WorkshopItemSlot::Started() {
    Connect(*m_EndorseButton, this, &WorkshopItemSlot::OnEndorse);
    Connect(*m_BodyButton, this, &WorkshopItemSlot::OnBody);
    m_PointerEvents->RegisterOnHoverChangeDelegate([this](bool hover) { OnPointerHoverEvent(hover); });
}

void WorkshopItemSlot::Update() {
    if (!m_Item) return;
    m_DownloadedIcon->SetActive(PersistentWorkshopItems::Exists(m_Item->id));
    m_WinIcon->SetActive(Workshop::m_SolvedLevelIds.contains(m_Item->id));
    // Copied on each update because the preview is loaded asynchronously and may arrive after the
    // tile is shown.
    m_RawImage->m_Texture = m_Item->m_PreviewTexture;
    UpdateEndorsements(m_Item->endorsments, Workshop::IsItemEndorsed(m_Item->id));
}

void WorkshopItemSlot::UpdateFooter() {
    if (!m_Item) return;
    // A level with week 12 is named by the localized week text with "12"; at 0 its own title is
    // used.
    m_NameText->SetText(m_Item->week > 0 ? Localize::Get("UI_WEEK", std::to_string(m_Item->week))
                                         : m_Item->title);
    m_CreatedByText->SetText(Localize::Get("UI_WORKSHOP_BY", m_Item->ownedBy.displayName));
    SetShown(*m_EndorseButton, !ClassicCampaigns::IsAuthor(m_Item->ownedBy));
    Update();
}

void WorkshopItemSlot::UpdateEndorsements(int numEndorsements, bool hasPlayerEndorsed) {
    // The colour is set before the early return, since the player's endorsement can change while
    // the number stays the same.
    m_EndorseIcon->m_Color = Workshop::GetEndorsementIconColor(hasPlayerEndorsed && numEndorsements > 0);
    // m_ShownEndorsements starts empty, so even a first count of 0 is written.
    if (m_ShownEndorsements == numEndorsements) return;
    m_ShownEndorsements = numEndorsements;
    m_EndorsementsText->SetText(Workshop::FormatNumEndorsements(numEndorsements));
}

void WorkshopItemSlot::OnEndorse() {
    if (!m_Item) return;
    Workshop::ToggleEndorsement(*m_Item);
    InterfaceAudio::Play("ui_settings_toggle");
    Update();
}

void WorkshopItemSlot::OnBody() {
    // Without a grid, a click on the body does nothing.
    if (m_SlotGrid) m_SlotGrid->OnSlotClicked(this);
}

void WorkshopItemSlot::OnPointerHoverEvent(bool hover) {
    m_Border->SetActive(hover && !IsShown(*GameUI::m_Instance->m_Workshop->m_WorkshopItemPanel));
}
