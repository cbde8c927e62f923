// The field lists of the panels here that have no source of their own yet.

#include "engine/content/FieldValues.h"
#include "ui/sandbox/files/Panel_LoadSandboxLayout.h"
#include "ui/sandbox/files/Panel_SaveSandboxLayout.h"

FIELDS_OF(Panel_LoadSandboxLayout)
FIELDS_OF(Panel_SaveSandboxLayout)
