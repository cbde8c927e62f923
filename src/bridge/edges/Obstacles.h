#pragma once

#include "engine/math/Vector3.h"
#include "records/bridge/BridgeMaterialType.h"

// What a joint would stand in, as the key of a text. None where there is room for it.
const char* FindJointObstacle(engine::Vector3 position);

// What a road between two points would run into. None when the way is clear, and for all other materials.
const char* FindRoadObstacle(engine::Vector3 a, engine::Vector3 b, BridgeMaterialType materialType,
                             float collisionRadius);
