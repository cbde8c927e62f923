/*
 * Draws a mesh with the world matrices of two bones, and takes its bounds from the first bone
 * alone.
 */
#include "engine/render/SkinnedMeshRenderer.h"

#include "engine/content/FieldValues.h"
#include "engine/render/Mesh.h"
#include "engine/render/gl/DrawList.h"

namespace engine {

FIELDS_OF_DERIVED(SkinnedMeshRenderer, MeshRenderer, m_FirstBone, m_SecondBone)

Box SkinnedMeshRenderer::WorldBounds() const {
    // Without a first bone, the box holds just the object's position.
    return m_FirstBone ? BoundsIn(m_FirstBone->transform, m_LocalBounds) : Box{GetTransform().Position(), {}};
}

void SkinnedMeshRenderer::Draw(DrawList& list) const {
    if (!m_Mesh || !m_FirstBone || !m_SecondBone) return;
    list.AddMesh(*m_Mesh, MaterialOrPlain(), values, WorldMatrix::Of(m_FirstBone->transform),
                 WorldMatrix::Of(m_SecondBone->transform));
}

}  // namespace engine
