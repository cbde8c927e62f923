// The field lists of the panels here that have no source of their own yet.

#include "engine/content/FieldValues.h"
#include "ui/sandbox/events/CollapsePanel.h"

FIELDS_OF(CollapsePanel)
