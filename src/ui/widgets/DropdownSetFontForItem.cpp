/*
 * Chooses between two labels in each frame, so that exactly one is enabled and later changes of
 * the item's text are noticed.
 */
#include "ui/widgets/DropdownSetFontForItem.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "foundation/utils/UtilsFonts.h"

void DropdownSetFontForItem::Update() {
    const std::string text = m_Item->Text();
    const bool needsSystemFont = Utils::StringNeedsSystemFont(text);
    // The hidden label may keep an outdated text.
    if (needsSystemFont) m_ItemSystemFont->SetText(text);
    m_Item->SetEnabled(!needsSystemFont);
    m_ItemSystemFont->SetEnabled(needsSystemFont);
}

FIELDS_OF(DropdownSetFontForItem, m_Item, m_ItemSystemFont)
