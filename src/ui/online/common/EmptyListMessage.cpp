/*
 * Fits one message to the reason why a list has nothing to show, and switches the whole message on
 * or off.
 */
#include "ui/online/common/EmptyListMessage.h"

#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "foundation/GameManager.h"

FIELDS_OF(EmptyListMessage::Wording, m_Symbol, m_Title, m_Hint)
FIELDS_OF(EmptyListMessage, m_Symbol, m_Title, m_Hint, m_Empty, m_Failed, m_Offline)

void EmptyListMessage::Show(Reason reason) {
    // exchange stores the new reason and returns the old one, so the labels are set again only on
    // a change. Created has already applied the first wording.
    if (std::exchange(m_Reason, reason) != reason) ApplyWording();
    Object().SetActive(true);
}

void EmptyListMessage::ShowOfflineOr(Reason whileOnline) {
    Show(GameManager::IsOffline() ? Reason::Offline : whileOnline);
}

void EmptyListMessage::Hide() {
    Object().SetActive(false);
}

void EmptyListMessage::ApplyWording() {
    // Offline is the last branch, so a reason added to the enum would get its wording too.
    const Wording& wording = m_Reason == Reason::Empty    ? m_Empty
                             : m_Reason == Reason::Failed ? m_Failed
                                                          : m_Offline;
    m_Symbol->m_Picture = wording.m_Symbol;
    m_Title->SetKey(wording.m_Title);
    m_Hint->SetKey(wording.m_Hint);
}
