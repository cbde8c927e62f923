// The field lists of the panels here that have no source of their own yet.

#include "engine/content/FieldValues.h"
#include "ui/sandbox/create/Panel_SandboxCreateObjects.h"
#include "ui/sandbox/create/Panel_SandboxCreateVehicles.h"

FIELDS_OF(Panel_SandboxCreateObjects)
FIELDS_OF(Panel_SandboxCreateVehicles)
