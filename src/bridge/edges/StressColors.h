#pragma once

namespace engine {
class MeshRenderer;
}

// Hands a piece its stress, in the colors that this player can tell apart.
void ShowStress(engine::MeshRenderer* renderer, float stressNormalized);
