#pragma once

#include <memory>

#include "engine/math/Color.h"
#include "engine/math/Vector2.h"
#include "engine/render/Drawable.h"

namespace engine {

class Texture;

// Draws a flat picture in the world, centered on its object.
class SpriteRenderer : public Drawable {
  public:
    FIELDS(SpriteRenderer)
    std::shared_ptr<const Texture> m_Texture;
    Color m_Color = Color::White();
    int m_SortingOrder = 0;  // higher numbers are in front
    float m_PixelsPerUnit = 100.0f;
    Vector2 m_Size;         // in the object's local units; (0, 0) means the picture's size
    float m_Border = 0.0f;  // pixels at the picture's edges that keep their width when m_Size stretches it

    Vector2 Size() const;
    Box WorldBounds() const override;
    void Draw(DrawList& list) const override;
};

}  // namespace engine
