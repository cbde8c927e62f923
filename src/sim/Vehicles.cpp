#include "sim/Vehicles.h"

void Vehicles::EnablePhysics() {}
bool Vehicles::OverlapsPolygonShape(const KeloPhysics::PolygonShape&) { return false; }
