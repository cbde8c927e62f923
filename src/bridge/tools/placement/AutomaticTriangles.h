#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"

class BridgeEdge;
class BridgeJoint;

// While the player draws, the game adds edges that close triangles. As these cost money, they light up for a
// moment, and the player is told how to switch them off. This remembers which edges were added automatically.
namespace AutomaticTriangles {

void NoteClosed(const BridgeEdge& edge);
bool LightsUp(const BridgeEdge& edge);

// Both explain the triangles if the player needs it now. The first is to be called when some have been added
// to the edge drawn from `start` to `end`, the second when the player erases edges.
void ExplainAfterDrawing(const BridgeJoint& start, engine::Vector3 end);
void ExplainWhileErasing(const std::vector<engine::Ref<BridgeEdge>>& erased);

}  // namespace AutomaticTriangles
