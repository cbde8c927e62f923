#pragma once

#include "engine/math/Vector3.h"
#include "records/bridge/BridgeMaterialType.h"

// What a joint at this position would overlap, as a text key. Null if there is room.
const char* FindJointObstacle(engine::Vector3 position);

// What a road between two points would run into, as a text key. Null if there is nothing, and always for
// materials other than roads.
const char* FindRoadObstacle(engine::Vector3 a, engine::Vector3 b, BridgeMaterialType materialType,
                             float collisionRadius);
