/*
 * Gives each of the three marker components its field list, which is empty.
 */
#include "ui/widgets/SliderMarkers.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(SliderHandleListener)
FIELDS_OF(Slider_Fill)
FIELDS_OF(Panel_Fill)
