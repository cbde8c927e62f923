#pragma once

#include "engine/render/MeshRenderer.h"

namespace engine {

// Draws a mesh that is stretched between two objects, the bones. Each vertex is placed between where the
// first and where the second bone would carry it, as given by Mesh::secondBoneWeights.
class SkinnedMeshRenderer : public MeshRenderer {
  public:
    FIELDS(SkinnedMeshRenderer)
    Ref<SceneObject> m_FirstBone;
    Ref<SceneObject> m_SecondBone;
    Box m_LocalBounds;  // in the first bone's local space; whoever moves the bones has to update it

    Box WorldBounds() const override;
    void Draw(DrawList& list) const override;
};

}  // namespace engine
