/*
 * Shows the text for the heading's localization key whenever it is enabled.
 */
#include "ui/settings/BindingHeader.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"

FIELDS_OF(BindingHeader, m_Mode, m_BindingText, m_AltBindingText)

void BindingHeader::Enabled() {
    m_Mode->SetKey(m_ModeLocId);
}
