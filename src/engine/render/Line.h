#pragma once

#include <memory>
#include <vector>

#include "engine/math/Color.h"
#include "engine/render/Drawable.h"

namespace engine {

class Painter;
class SceneObject;
class Texture;
struct Ribbon;
struct RibbonPoint;

// Draws a line through some points, in the world or on the screen. The line always faces the camera.
class Line : public Drawable {
  public:
    FIELDS(Line)
    // Screen: in pixels from the lower left corner, in front of the world.
    enum class Space { World, Screen };
    Space m_Space = Space::World;
    std::vector<Vector3> m_Points;
    Ref<SceneObject> m_RelativeTo;  // the object in whose local space the points are; null means the world
    bool m_IsContinuous = true;     // if false, every two points are a separate piece
    float m_Width = 1.0f;           // in pixels
    bool m_WidthInWorld = false;    // m_Width is in world units instead
    // In multiples of the width: gaps between pieces up to this length are closed, and corners are pointed if
    // the point isn't longer than this.
    float m_WeldDistance = 2.0f;
    Color m_Color = Color::White();
    std::shared_ptr<const Texture> m_Texture;
    float m_TextureScale = 1.0f;   // 1 keeps the texture's proportions, 0 stretches it over the whole line
    float m_TextureOffset = 0.0f;  // along the line, in lengths of the texture
    int m_SortingOrder = 0;

    // The Set functions replace all points.
    void SetRectangle(Vector3 corner, Vector3 opposite);
    void SetArc(Vector3 center, float radius, float fromDegrees, float toDegrees, int pieces = 32);
    void SetCircle(Vector3 center, float radius, int pieces = 32);

    Box WorldBounds() const override;
    void Draw(DrawList& list) const override;
    void Paint(Painter& painter) const;

  private:
    void SetShape(const std::vector<Vector3>& points);
    // `convert` converts a vertex of the ribbon to a position on the screen or in the world.
    template <class Vertex, class Convert>
    std::vector<Vertex> VerticesOf(const Ribbon& ribbon, float width, Convert convert) const;
    Ribbon MakeRibbon(const std::vector<RibbonPoint>& points, float width) const;
};

}  // namespace engine
