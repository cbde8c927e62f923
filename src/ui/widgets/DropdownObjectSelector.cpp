/*
 * Moves the list's content by the height of the items before the selected one.
 */
#include "ui/widgets/DropdownObjectSelector.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Element.h"
#include "engine/ui/controls/DropDown.h"

void DropdownObjectSelector::Started() {
    const auto* dropDown = Object().GetInParents<engine::DropDown>();
    // A value of -1 stands for no selection.
    if (!dropDown || !m_Content || !m_ItemPrefab || dropDown->Value() == -1) return;
    // With items 30 units high, value 4 gives y = 120.
    m_Content->SetPosition({0.0f, m_ItemPrefab->Size().y * static_cast<float>(dropDown->Value())});
}

FIELDS_OF(DropdownObjectSelector, m_Content, m_ItemPrefab)
