#pragma once

#include "engine/render/MeshRenderer.h"

namespace engine {

// Shows a mesh that is stretched between two objects: each vertex stands between where the one and where the
// other would carry it.
class SkinnedMeshRenderer : public MeshRenderer {
  public:
    FIELDS(SkinnedMeshRenderer)
    Ref<SceneObject> m_FirstBone;
    Ref<SceneObject> m_SecondBone;
    Box m_LocalBounds;  // in the first bone's space; who moves the bones keeps it up

    Box WorldBounds() const override;
    void Draw(DrawList& list) const override;
};

}  // namespace engine
