/*
 * Passes clicks and hover changes of a row on to callbacks that its owner sets. The click handler
 * is attached while the row is enabled.
 */
#include "ui/menus/campaign/FileSlotCampaign.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "input/PointerEvents.h"

FIELDS_OF(FileSlotCampaign, m_DisplayName, m_FileSlotButton, m_SelectedHighlight, m_PointerEvents, Optional,
          m_DisplayNameSystemFont)

void FileSlotCampaign::Created() {
    m_SelectedHighlight->SetActive(false);
}

void FileSlotCampaign::Enabled() {
    m_FileSlotButton->m_OnClick.Add(this, [this] {
        // Calls a copy, so that the running function stays alive if the callback sets a new one.
        if (const OnClickedDelegate callback = m_OnClickedCallback) callback(*this);
    });
}

void FileSlotCampaign::Disabled() {
    m_FileSlotButton->m_OnClick.RemoveOf(this);
}

void FileSlotCampaign::SetOnClickedCallback(OnClickedDelegate callback) {
    if (callback) m_OnClickedCallback = std::move(callback);
}

void FileSlotCampaign::SetOnHoverChangeCallback(OnHoverChangeDelegate callback) {
    if (callback) m_OnHoverChangeCallback = std::move(callback);
}

void FileSlotCampaign::EnableHighlightOnHover() {
    m_PointerEvents->RegisterOnHoverChangeDelegate([this](bool isHovering) {
        // Reads the member at each change, so the callback may be set before or after this
        // registration.
        if (const OnHoverChangeDelegate callback = m_OnHoverChangeCallback) callback(*this, isHovering);
    });
}
