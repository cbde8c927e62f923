/*
 * Switches the highlight with the pointer and starts with it hidden.
 */
#include "ui/widgets/DropdownObjectHighlighter.h"

#include "engine/content/FieldValues.h"
#include "input/PointerEvents.h"

void DropdownObjectHighlighter::Started() {
    // The delegate keeps its own copy of the reference and so doesn't need this component.
    m_PointerEvents->RegisterOnHoverChangeDelegate(
        [highlight = m_Highlight](bool isHovering) { highlight->SetActive(isHovering); });
    m_Highlight->SetActive(false);
}

FIELDS_OF(DropdownObjectHighlighter, m_Highlight, m_PointerEvents)
