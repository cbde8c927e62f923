/*
 * Handles what the title and description dialogs share: filling the fields, reading them trimmed,
 * and cancelling. The button and the cancel key both end in Close, which each derived dialog
 * defines.
 */
#include "ui/online/workshop/WorkshopTextsDialog.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/utils/Utils.h"
#include "ui/menus/MenuKeys.h"

FIELDS_OF_DERIVED(WorkshopTextsDialog, MenuWindow, m_TitleInputField, m_DescriptionInputField, m_CancelButton)

void WorkshopTextsDialog::Created() {
    ConnectEntry(*m_CancelButton, &WorkshopTextsDialog::Close);
}

void WorkshopTextsDialog::Update() {
    // The key counts only while this window reads the keys, so another window's cancel doesn't
    // close it too.
    if (MenuKeys::Cancels() && ReadsKeys()) Close();
}

void WorkshopTextsDialog::ShowTexts(const std::string& title, const std::string& description) {
    m_TitleInputField->SetText(title);
    m_DescriptionInputField->SetText(description);
}

std::string WorkshopTextsDialog::TrimmedTitle() const {
    return Utils::Trim(m_TitleInputField->Text());
}

std::string WorkshopTextsDialog::TrimmedDescription() const {
    return Utils::Trim(m_DescriptionInputField->Text());
}
