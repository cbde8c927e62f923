/*
 * Shows a notice with a symbol, a title and a hint that depend on the reason, and hides it again.
 * Show changes the wording before it activates the object.
 */
#include "ui/online/common/WebNotice.h"

#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "foundation/GameManager.h"

FIELDS_OF(WebNotice::Wording, m_Symbol, m_Title, m_Hint)
FIELDS_OF(WebNotice, m_Symbol, m_Title, m_Hint, m_Empty, m_Failed, m_Offline)

void WebNotice::Show(Reason reason) {
    // The old reason that exchange returns is compared with the new one, so showing the same
    // notice again leaves the labels alone.
    if (std::exchange(m_Reason, reason) != reason) Word();
    Object().SetActive(true);
}

void WebNotice::ShowOfflineOr(Reason whileOnline) {
    Show(GameManager::IsOffline() ? Reason::Offline : whileOnline);
}

void WebNotice::Hide() {
    Object().SetActive(false);
}

void WebNotice::Word() {
    // Any reason other than Empty and Failed falls through to the offline wording.
    const Wording& wording = m_Reason == Reason::Empty    ? m_Empty
                             : m_Reason == Reason::Failed ? m_Failed
                                                          : m_Offline;
    m_Symbol->m_Picture = wording.m_Symbol;
    m_Title->SetKey(wording.m_Title);
    m_Hint->SetKey(wording.m_Hint);
}
