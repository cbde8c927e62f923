/*
 * Hands its mesh, material and own values to the draw list under the object's current matrix.
 * Without a mesh it draws nothing; without a material it uses a plain one.
 */
#include "engine/render/MeshRenderer.h"

#include "engine/content/FieldValues.h"
#include "engine/render/Mesh.h"
#include "engine/render/gl/DrawList.h"

namespace engine {

FIELDS_OF(MeshRenderer, m_Mesh, m_Material)

Material& MeshRenderer::OwnMaterial() {
    // The second check notices that m_Material was replaced since the last call. The copy is then
    // made again from the new material, so don't keep the returned reference across such a change.
    if (!m_Own || m_Material != m_Own) {
        m_Own = m_Material ? std::make_shared<Material>(*m_Material) : std::make_shared<Material>();
        m_Material = m_Own;
    }
    return *m_Own;
}

const Material& MeshRenderer::MaterialOrPlain() const {
    static const Material plain;
    return m_Material ? *m_Material : plain;
}

Box MeshRenderer::WorldBounds() const {
    return CurrentMatrix().BoundsOf(m_Mesh ? m_Mesh->bounds : Box());
}

void MeshRenderer::Draw(DrawList& list) const {
    if (m_Mesh) list.AddMesh(*m_Mesh, MaterialOrPlain(), values, CurrentMatrix(), CurrentMatrix());
}

bool MeshRenderer::Preload() const {
    return m_Mesh.Preload();
}

}  // namespace engine
