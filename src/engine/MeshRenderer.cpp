/*
 * Hands a mesh with its material to the draw list, and makes a private copy of the material on
 * demand.
 */
#include "engine/MeshRenderer.h"

#include "engine/FieldValues.h"
#include "engine/Mesh.h"
#include "engine/graphics/DrawList.h"

namespace engine {

FIELDS_OF(MeshRenderer, m_Mesh, m_Material)

Material& MeshRenderer::OwnMaterial() {
    // Copies on first use, and again if m_Material has been replaced since. Changes to the result
    // thus don't reach renderers that share the old material.
    if (!m_Own || m_Material != m_Own) {
        m_Own = m_Material ? std::make_shared<Material>(*m_Material) : std::make_shared<Material>();
        m_Material = m_Own;
    }
    return *m_Own;
}

Box MeshRenderer::WorldBounds() const {
    return m_Mesh ? BoundsIn(GetTransform(), m_Mesh->bounds) : Box{GetTransform().Position(), {}};
}

void MeshRenderer::Draw(DrawList& list) const {
    static const Material plain;
    if (m_Mesh)
        list.AddMesh(*m_Mesh, m_Material ? *m_Material : plain, values, GetTransform(), GetTransform());
}

}  // namespace engine
