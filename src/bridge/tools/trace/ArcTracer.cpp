#include "bridge/tools/trace/ArcTracer.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(ArcTracer)
