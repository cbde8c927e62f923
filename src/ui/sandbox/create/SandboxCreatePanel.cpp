/*
 * Closes the tray on its button or a cancel key, and keeps it listed in ActivePanels while it is
 * enabled. Close only deactivates the object, which can be activated again later.
 */
#include "ui/sandbox/create/SandboxCreatePanel.h"

#include "engine/content/FieldValues.h"
#include "game/input/GameStateCommonInput.h"
#include "ui/build/PanelHelpers.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/MenuKeys.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(SandboxCreatePanel, m_CancelButton)

void SandboxCreatePanel::Created() {
    Connect(*m_CancelButton, this, &SandboxCreatePanel::Close);
}

void SandboxCreatePanel::Enabled() {
    ActivePanels::Add(Object());
}

void SandboxCreatePanel::Disabled() {
    ActivePanels::Remove(Object());
}

void SandboxCreatePanel::Update() {
    // The cancel key counts only while this panel may take keyboard input.
    if (!GameStateCommonInput::IgnoreKeyboardInputForPanel(Object()) && MenuKeys::Cancels()) Close();
}

void SandboxCreatePanel::Close() {
    InterfaceAudio::Play("ui_menubar_gen_off");
    Object().SetActive(false);
}
