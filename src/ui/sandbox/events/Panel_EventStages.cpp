/*
 * Registers a component without fields, whose presence alone is the information.
 */
#include "ui/sandbox/events/Panel_EventStages.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(Panel_EventStages)
