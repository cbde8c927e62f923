// The field lists of the panels here that have no source of their own yet.

#include "engine/content/FieldValues.h"
#include "ui/sandbox/shapes/Panel_ColorPicker.h"
#include "ui/sandbox/shapes/Panel_CustomShapeReset.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShape.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShapeTools.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRamp.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRampSpline.h"

FIELDS_OF(Panel_ColorPicker)
FIELDS_OF(Panel_CustomShapeReset)
FIELDS_OF(Panel_SandboxEditCustomShape, m_ColorPicker)
FIELDS_OF(Panel_SandboxEditCustomShapeTools)
FIELDS_OF(Panel_SandboxEditRamp)
FIELDS_OF(Panel_SandboxEditRampSpline)
