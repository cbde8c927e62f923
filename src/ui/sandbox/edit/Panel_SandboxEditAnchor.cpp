/*
 * Connects the anchor panel's only control, its delete button, through OnDelete of the base class.
 */
#include "ui/sandbox/edit/Panel_SandboxEditAnchor.h"

#include "bridge/joints/BridgeJoint.h"
#include "engine/content/FieldValues.h"
#include "engine/ui/controls/Button.h"

FIELDS_OF_DERIVED(Panel_SandboxEditAnchor, SandboxEditPanel, m_ButtonDelete)

void Panel_SandboxEditAnchor::Created() {
    OnDelete(*m_ButtonDelete);
}
