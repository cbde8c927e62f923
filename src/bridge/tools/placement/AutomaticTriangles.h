#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"

class BridgeEdge;
class BridgeJoint;

// While the player draws, the game adds edges that close triangles. As these cost money, they light up for a
// moment, and players who don't seem to need them are told how to switch them off. This remembers which edges
// were added automatically.
namespace AutomaticTriangles {

constexpr const char* Explanation = "UI_TRIANGLES_CLOSE";

void NoteClosed(const BridgeEdge& edge);
bool LightsUp(const BridgeEdge& edge);

// Whether the edge drawn from `start` to `end` hangs down, where triangles are useless. True only once in a
// level.
bool AreNewlyUseless(const BridgeJoint& start, engine::Vector3 end);
// Whether the player is erasing only edges that were added automatically. True only the second time in a
// level.
bool AreUnwanted(const std::vector<engine::Ref<BridgeEdge>>& erased);

}  // namespace AutomaticTriangles
