#include "bridge/tools/clipboard/ClipboardEdge.h"

#include "engine/content/FieldValues.h"
#include "foundation/scene/Show.h"

FIELDS_OF(ClipboardEdge, m_Body, m_Glow, m_BadGlow)

void ClipboardEdge::SetBad(bool bad) {
    m_IsBad = bad;
    Show(m_Body, !bad);
    Show(m_Glow, !bad);
    Show(m_BadGlow, bad);
}
