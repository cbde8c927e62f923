#include "ui/build/dialogs/Panel_LevelInfo.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(Panel_LevelInfo)
