/*
 * Passes the mesh to the draw list with two matrices, the object's own and one lowered by
 * m_HeightAdded, and stretches the bounds downwards by the same amount.
 */
#include "level/terrain/TerrainRenderer.h"

#include "engine/content/FieldValues.h"
#include "engine/render/Mesh.h"
#include "engine/render/gl/DrawList.h"

FIELDS_OF_DERIVED(TerrainRenderer, engine::MeshRenderer)

engine::WorldMatrix TerrainRenderer::FootMatrix() const {
    engine::WorldMatrix matrix = CurrentMatrix();
    matrix.rows[1][3] -= m_HeightAdded;
    return matrix;
}

engine::Box TerrainRenderer::WorldBounds() const {
    if (!m_Mesh) return MeshRenderer::WorldBounds();
    const engine::Box top = CurrentMatrix().BoundsOf(m_Mesh->bounds);
    // With 3 m added, a box from y = 0 to 5 becomes -3 to 5.
    return engine::Box::FromCorners(top.Min() - engine::Vector3(0.0f, m_HeightAdded), top.Max());
}

void TerrainRenderer::Draw(engine::DrawList& list) const {
    if (m_Mesh) list.AddMesh(*m_Mesh, MaterialOrPlain(), values, CurrentMatrix(), FootMatrix());
}
