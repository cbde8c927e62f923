#include "bridge/tools/selectors/BridgeJointSelector.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(BridgeJointSelector)
