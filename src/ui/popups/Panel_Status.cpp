#include "ui/popups/Panel_Status.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(Panel_Status)
