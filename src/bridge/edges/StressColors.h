#pragma once

namespace engine {
class MeshRenderer;
}

// Hands a piece its stress, in colors that this player can tell apart, and that alarm nobody where
// nothing can break.
void ShowStress(engine::MeshRenderer* renderer, float stressNormalized);
