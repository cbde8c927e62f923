#include "ui/build/dialogs/Panel_LoadBridge.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(Panel_LoadBridge)
