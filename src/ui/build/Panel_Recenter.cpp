#include "ui/build/Panel_Recenter.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(Panel_Recenter)
