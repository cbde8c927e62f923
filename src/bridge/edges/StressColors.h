#pragma once

namespace engine {
class MaterialValues;
class MeshRenderer;
}  // namespace engine
class BridgeEdge;

// Sets the material values that color a piece of the bridge by its stress, 0 to 1 (see StressColors.cpp).
void ShowStress(engine::MaterialValues& values, float stressNormalized);
void ShowStress(engine::MeshRenderer* renderer, float stressNormalized);

// The value for ShowStress during a run: 0 for what is broken, otherwise at least 0.01.
float UpdateShownStress(BridgeEdge& edge);
