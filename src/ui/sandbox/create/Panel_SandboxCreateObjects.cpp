/*
 * Defines the tray's field list, which adds nothing to SandboxDropdownPanel's.
 */
#include "ui/sandbox/create/Panel_SandboxCreateObjects.h"

#include "engine/content/FieldValues.h"

FIELDS_OF_DERIVED(Panel_SandboxCreateObjects, SandboxDropdownPanel)
