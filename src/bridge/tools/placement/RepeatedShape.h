#pragma once

class BridgeEdge;

// Whether the player is drawing a shape that the bridge already contains, and still has so much of it to draw
// that copying would be faster. `drawn` is the edge that has just been built.
bool IsDrawnAgain(const BridgeEdge& drawn);
