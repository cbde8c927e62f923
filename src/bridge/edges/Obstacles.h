#pragma once

#include "engine/math/Vector3.h"
#include "records/bridge/BridgeMaterialType.h"

// What a road between two points would run into, as the key of a text. None when the way is clear, and for
// all other materials.
const char* FindRoadObstacle(engine::Vector3 a, engine::Vector3 b, BridgeMaterialType materialType,
                             float collisionRadius);

// What is in the way of a joint that can't stand there, as the key of a text.
const char* FindJointObstacle(engine::Vector3 place);
