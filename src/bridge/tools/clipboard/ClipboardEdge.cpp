#include "bridge/tools/clipboard/ClipboardEdge.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(ClipboardEdge)
