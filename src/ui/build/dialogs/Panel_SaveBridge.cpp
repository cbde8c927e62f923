#include "ui/build/dialogs/Panel_SaveBridge.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(Panel_SaveBridge)
