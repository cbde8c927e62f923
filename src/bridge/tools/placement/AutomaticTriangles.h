#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"

class BridgeEdge;
class BridgeJoint;

// The pieces that came by themselves with a stroke of the pen. Nobody asked for them, and they cost: so they
// light up at first, and whoever seems to have no use for them hears how to switch them off.
namespace AutomaticTriangles {

constexpr const char* Explanation = "UI_TRIANGLES_CLOSE";

void NoteClosed(const BridgeEdge& edge);
bool LightsUp(const BridgeEdge& edge);

// The first time in a level that a stroke from there has closed some where they only cost.
bool AreNewlyUseless(const BridgeJoint& start, engine::Vector3 end);
// The second time in a level that the player is about to erase some, and nothing else.
bool AreUnwanted(const std::vector<engine::Ref<BridgeEdge>>& erased);

}  // namespace AutomaticTriangles
