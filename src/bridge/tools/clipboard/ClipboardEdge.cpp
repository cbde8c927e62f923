/*
 * Switches the preview of an edge between two looks: body and glow for a good edge, the bad glow
 * alone for a bad one.
 */
#include "bridge/tools/clipboard/ClipboardEdge.h"

#include "engine/content/FieldValues.h"
#include "foundation/scene/Visibility.h"

FIELDS_OF(ClipboardEdge, m_Body, m_Glow, m_BadGlow)

void ClipboardEdge::SetBad(bool bad) {
    m_IsBad = bad;
    SetVisible(m_Body, !bad);
    SetVisible(m_Glow, !bad);
    SetVisible(m_BadGlow, bad);
}
