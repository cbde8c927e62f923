// The field lists of the panels here that have no source of their own yet.

#include "engine/content/FieldValues.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/Panel_SandboxSettings.h"

FIELDS_OF(Panel_SandboxResources)
FIELDS_OF(Panel_SandboxSettings)
