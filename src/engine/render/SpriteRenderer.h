#pragma once

#include <memory>

#include "engine/math/Color.h"
#include "engine/math/Vector2.h"
#include "engine/render/Drawable.h"

namespace engine {

class Texture;

// A flat picture in the world, centred on its object.
class SpriteRenderer : public Drawable {
  public:
    FIELDS(SpriteRenderer)
    std::shared_ptr<const Texture> m_Picture;
    Color m_Color = Color::White();
    int m_SortingOrder = 0;  // higher ones lie on top
    float m_PixelsPerUnit = 100.0f;
    Vector2 m_Size;         // in the object's space; (0, 0) is the picture's own
    float m_Border = 0.0f;  // pixels at the picture's sides that keep their width when it is sized

    Vector2 Size() const;
    Box WorldBounds() const override;
    void Draw(DrawList& list) const override;
};

}  // namespace engine
