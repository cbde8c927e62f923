// The field lists of the panels here that have no source of their own yet.

#include "engine/content/FieldValues.h"
#include "ui/sandbox/edit/Panel_SandboxEditAnchor.h"
#include "ui/sandbox/edit/Panel_SandboxEditCheckpoint.h"
#include "ui/sandbox/edit/Panel_SandboxEditFlyingObject.h"
#include "ui/sandbox/edit/Panel_SandboxEditHydraulicsPhase.h"
#include "ui/sandbox/edit/Panel_SandboxEditPillar.h"
#include "ui/sandbox/edit/Panel_SandboxEditPlatform.h"
#include "ui/sandbox/edit/Panel_SandboxEditRock.h"
#include "ui/sandbox/edit/Panel_SandboxEditSupportPillar.h"
#include "ui/sandbox/edit/Panel_SandboxEditTerrain.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicle.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicleCheckpoints.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehiclePhysics.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicleRestartPhase.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicleStopTrigger.h"
#include "ui/sandbox/edit/Panel_SandboxEditWater.h"
#include "ui/sandbox/edit/Panel_SandboxEditZedAxisVehicle.h"

// These entries give only the class name, so they list no fields and name no base class. A panel
// with controls to fill in uses FIELDS_OF_DERIVED instead, which takes the class, then its base
// SandboxEditPanel, then each field by name. When a panel gains such a list in a source of its
// own, its entry and its include belong there, since one class needs only one list.
FIELDS_OF(Panel_SandboxEditAnchor)
FIELDS_OF(Panel_SandboxEditCheckpoint)
FIELDS_OF(Panel_SandboxEditFlyingObject)
FIELDS_OF(Panel_SandboxEditHydraulicsPhase)
FIELDS_OF(Panel_SandboxEditPillar)
FIELDS_OF(Panel_SandboxEditPlatform)
FIELDS_OF(Panel_SandboxEditRock)
FIELDS_OF(Panel_SandboxEditSupportPillar)
FIELDS_OF(Panel_SandboxEditTerrain)
FIELDS_OF(Panel_SandboxEditVehicle)
FIELDS_OF(Panel_SandboxEditVehicleCheckpoints)
FIELDS_OF(Panel_SandboxEditVehiclePhysics)
FIELDS_OF(Panel_SandboxEditVehicleRestartPhase)
FIELDS_OF(Panel_SandboxEditVehicleStopTrigger)
FIELDS_OF(Panel_SandboxEditWater)
FIELDS_OF(Panel_SandboxEditZedAxisVehicle)
