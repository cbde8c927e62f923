#pragma once

class BridgeEdge;

// Whether the player draws what is there already, and has so much of it before him that he should copy it.
bool IsDrawnAgain(const BridgeEdge& drawn);
