#pragma once

namespace engine {
class MaterialValues;
class MeshRenderer;
}  // namespace engine
namespace KeloPhysics {
class Edge;
}

// Hands a piece its stress, in colors that this player can tell apart, and that alarm nobody where
// nothing can break.
void ShowStress(engine::MaterialValues& values, float stressNormalized);
void ShowStress(engine::MeshRenderer* renderer, float stressNormalized);

float StressToShow(const KeloPhysics::Edge& edge);  // of one in the physics world
