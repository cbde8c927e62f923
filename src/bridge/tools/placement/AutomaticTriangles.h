#pragma once

#include "engine/math/Vector3.h"

class BridgeEdge;
class BridgeJoint;

// The pieces that came by themselves with a stroke of the pen. Nobody asked for them, and they cost: so they
// light up at first, and whoever seems to have no use for them hears how to switch them off.
namespace AutomaticTriangles {

void NoteClosed(const BridgeEdge& edge);
bool LightsUp(const BridgeEdge& edge);

// Once a stroke from there has closed some.
void Explain(const BridgeJoint& start, engine::Vector3 end);
// Before the selected edges are deleted.
void NoteErased();

}  // namespace AutomaticTriangles
