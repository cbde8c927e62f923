// The field lists of the panels here that have no source of their own yet.

#include "engine/content/FieldValues.h"
#include "ui/sandbox/CollapsePanel.h"
#include "ui/sandbox/Panel_LoadSandboxLayout.h"
#include "ui/sandbox/Panel_SandboxCreateObjects.h"
#include "ui/sandbox/Panel_SandboxCreateVehicles.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/Panel_SaveSandboxLayout.h"

FIELDS_OF(CollapsePanel)
FIELDS_OF(Panel_LoadSandboxLayout)
FIELDS_OF(Panel_SandboxCreateObjects)
FIELDS_OF(Panel_SandboxCreateVehicles)
FIELDS_OF(Panel_SandboxMenu)
FIELDS_OF(Panel_SandboxResources)
FIELDS_OF(Panel_SandboxSettings)
FIELDS_OF(Panel_SaveSandboxLayout)
