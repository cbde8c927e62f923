/*
 * Shows one file of a list and passes clicks and hovering on to callbacks, which the owner of the
 * list sets. The callbacks stay in the row's fields, while the handlers on the buttons exist only
 * between Enabled and Disabled. The rename and delete buttons stay hidden until they have a
 * callback.
 */
#include "ui/menus/FileSlot.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "foundation/scene/Visibility.h"
#include "input/PointerEvents.h"

using engine::Button;

FIELDS_OF(FileSlot, m_DisplayName, m_DisplayNameSystemFont, m_PassIcon, m_UnderBudgetIcon,
          m_UnderBudgetNoBreaksIcon, m_FileSlotButton, m_SelectedHighlight, m_PointerEvents, Optional,
          m_Budget, m_InfoButton, m_RenameButton, m_DeleteButton, m_HoverHighlight, m_InfoPointerEvents)

namespace {

void Invoke(const FileSlot::OnClickedDelegate& callback, FileSlot& slot) {
    // Call a copy, because the callback may destroy the row and thus the callback itself.
    if (const FileSlot::OnClickedDelegate copy = callback) copy(slot);
}

}  // namespace

void FileSlot::Init() {
    // The owner may call Init and fill the row before Created runs. The call from Created must not
    // clear the icons, the budget and the buttons again.
    if (std::exchange(m_IsInitialized, true)) return;
    SetStatusIcon(CampaignLevelStatus::NONE);
    SetVisible(m_SelectedHighlight, false);
    SetVisible(m_HoverHighlight, false);
    for (const Button* button : {m_InfoButton.Get(), m_RenameButton.Get(), m_DeleteButton.Get()})
        if (button) button->Object().SetActive(false);
    if (m_Budget) m_Budget->SetText("");
}

void FileSlot::Enabled() {
    // The handlers read the callback at the time of the click, so it may be set or replaced after
    // the row was enabled.
    m_FileSlotButton->m_OnClick.Add(this, [this] { Invoke(m_OnClickedCallback, *this); });
    if (m_RenameButton) m_RenameButton->m_OnClick.Add(this, [this] { Invoke(m_OnRenameCallback, *this); });
    if (m_DeleteButton) m_DeleteButton->m_OnClick.Add(this, [this] { Invoke(m_OnDeleteCallback, *this); });
    // No callback here: the click only leaves its time, which others read through
    // GetLastInfoClickRealtime.
    if (m_InfoButton)
        m_InfoButton->m_OnClick.Add(this, [this] { m_LastInfoClickRealtime = engine::Time::UnscaledNow(); });
}

// Removes what Enabled has added, with the row itself as the owner, so that a row shown again
// doesn't start with old handlers.
void FileSlot::Disabled() {
    for (Button* button :
         {m_FileSlotButton.Get(), m_RenameButton.Get(), m_DeleteButton.Get(), m_InfoButton.Get()})
        if (button) button->m_OnClick.RemoveOf(this);
}

void FileSlot::SetOnClickedCallback(OnClickedDelegate callback) {
    if (callback) m_OnClickedCallback = std::move(callback);
}

void FileSlot::SetOnHoverChangeCallback(OnHoverChangeDelegate callback) {
    if (callback) m_OnHoverChangeCallback = std::move(callback);
}

void FileSlot::SetOnRenameCallback(OnClickedDelegate callback) {
    if (!callback) return;
    m_OnRenameCallback = std::move(callback);
    // Init has to come first, because it would hide this button again.
    if (m_RenameButton) m_RenameButton->Object().SetActive(true);
}

void FileSlot::SetOnDeleteCallback(OnClickedDelegate callback) {
    if (!callback) return;
    m_OnDeleteCallback = std::move(callback);
    if (m_DeleteButton) m_DeleteButton->Object().SetActive(true);
}

// Without this call the row hears nothing about the pointer, and a callback from
// SetOnHoverChangeCallback is never called.
void FileSlot::EnableHighlightOnHover() {
    m_PointerEvents->RegisterOnHoverChangeDelegate([this](bool isHovering) { OnHoverChange(isHovering); });
}

void FileSlot::OnHoverChange(bool isHovering) {
    SetVisible(m_HoverHighlight, isHovering);
    // The callback is copied for the same reason as in Invoke.
    if (const OnHoverChangeDelegate callback = m_OnHoverChangeCallback) callback(*this, isHovering);
}

// The icons add up, which relies on the order of the enum: UNDER_BUDGET shows the pass icon and
// the budget icon, but not the third one.
void FileSlot::SetStatusIcon(CampaignLevelStatus status) {
    SetVisible(m_PassIcon, status >= CampaignLevelStatus::PASS);
    SetVisible(m_UnderBudgetIcon, status >= CampaignLevelStatus::UNDER_BUDGET);
    SetVisible(m_UnderBudgetNoBreaksIcon, status >= CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS);
}
