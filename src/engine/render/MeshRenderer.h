#pragma once

#include <memory>

#include "engine/content/Late.h"
#include "engine/render/Drawable.h"
#include "engine/render/Material.h"

namespace engine {

class Mesh;

// Shows a mesh where its object stands. Renderers of one mesh and texture are drawn together, however many
// materials they have.
class MeshRenderer : public Drawable {
  public:
    FIELDS(MeshRenderer)
    Late<Mesh> m_Mesh;
    std::shared_ptr<const Material> m_Material;  // shared with others, until OwnMaterial() is called

    // A copy for this renderer alone, made by the first call. It stays in use until m_Material is set again.
    Material& OwnMaterial();
    MaterialValues values;  // they go before those of the material

    Box WorldBounds() const override;
    void Draw(DrawList& list) const override;
    bool Prepare() const override;

  protected:
    const Material& MaterialOrPlain() const;

  private:
    std::shared_ptr<Material> m_Own;
};

}  // namespace engine
