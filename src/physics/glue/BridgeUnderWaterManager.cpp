#include "physics/glue/BridgeUnderWaterManager.h"

#include "engine/content/FieldValues.h"

namespace Kelo::Physics::Scene {

// Makes the drags reachable through the component's one field, `implementation`.
FIELDS_OF(BridgeUnderWaterManager, implementation)

}  // namespace Kelo::Physics::Scene
