#include "ui/build/dialogs/Panel_LevelInfoLite.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(Panel_LevelInfoLite)
