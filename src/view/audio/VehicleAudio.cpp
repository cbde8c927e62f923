#include "view/audio/VehicleAudio.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(VehicleAudio)
