/*
 * Holds what the message pop-ups share: the text, the category and the "never show again" toggle.
 * Open remembers the category, because Close needs it to store the toggle under the same one.
 */
#include "ui/popups/PopUpPanel.h"

#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Toggle.h"
#include "ui/popups/BringToFront.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(PopUpPanel, Window, m_Message, m_NeverShowAgainToggle)

PopUpPanel::PopUpPanel() {
    m_Group = WindowGroup::PopUp;
    m_ClosesOnStateChange = false;
}

void PopUpPanel::Opened() {
    BringToFront(Object());
    BridgeJointPlacement::CancelSelection();
    InterfaceAudio::Play("ui_menubar_gen_on");
}

void PopUpPanel::Open(const std::string& message, PopUpWarningCategory category) {
    Object().SetActive(true);
    m_Category = category;
    m_Message->SetText(message);
    m_NeverShowAgain.Show(*m_NeverShowAgainToggle, m_Category);
}

void PopUpPanel::Close() {
    // Escape in the derived panels ends here too, so it stores the toggle just as a button does.
    m_NeverShowAgain.Store(*m_NeverShowAgainToggle, m_Category);
    Object().SetActive(false);
}
