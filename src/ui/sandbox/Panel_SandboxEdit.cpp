/*
 * Hides the menu's background while this panel is enabled, and gives way to another panel as soon
 * as the selection calls for one.
 */
#include "ui/sandbox/Panel_SandboxEdit.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "ui/GameUI.h"
#include "ui/sandbox/Panel_SandboxMenu.h"

FIELDS_OF(Panel_SandboxEdit, Optional, m_ParentBackgroundImage)

void Panel_SandboxEdit::Enabled() {
    if (m_ParentBackgroundImage) m_ParentBackgroundImage->SetEnabled(false);
}

void Panel_SandboxEdit::Disabled() {
    if (m_ParentBackgroundImage) m_ParentBackgroundImage->SetEnabled(true);
}

void Panel_SandboxEdit::Update() {
    Panel_SandboxMenu& menu = *GameUI::m_Instance->m_SandboxMenu;
    const engine::SceneObject* editMenu = menu.GetEditMenuForSelection();
    // Null, for an item without a panel, makes the menu hide all its panels, this one included.
    if (editMenu != &Object()) menu.ActivateSandboxSubMenu(editMenu);
}
