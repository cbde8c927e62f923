#pragma once

#include <memory>

#include "engine/content/LazyAsset.h"
#include "engine/render/Drawable.h"
#include "engine/render/Material.h"

namespace engine {

class Mesh;

// Draws a mesh at its object's position. All renderers with the same mesh and texture are drawn in one call,
// even if their materials differ.
class MeshRenderer : public Drawable {
  public:
    FIELDS(MeshRenderer)
    LazyAsset<Mesh> m_Mesh;
    std::shared_ptr<const Material> m_Material;  // shared with other renderers until OwnMaterial() is called

    // Returns a copy of the material for this renderer alone, which is made by the first call. It stays in
    // use until m_Material is set to another one.
    Material& OwnMaterial();
    MaterialValues values;  // these replace the values of the material

    Box WorldBounds() const override;
    void Draw(DrawList& list) const override;
    bool Preload() const override;

  protected:
    const Material& MaterialOrPlain() const;

  private:
    std::shared_ptr<Material> m_Own;
};

}  // namespace engine
