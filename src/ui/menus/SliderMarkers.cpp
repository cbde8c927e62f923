/*
 * Gives three classes an empty field list each.
 */
#include "ui/menus/SliderMarkers.h"

#include "engine/FieldValues.h"

FIELDS_OF(SliderHandleListener)
FIELDS_OF(Slider_Fill)
FIELDS_OF(Panel_Fill)
