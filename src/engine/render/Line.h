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

// A drawn line. It always turns its full width to the camera.
class Line : public Drawable {
  public:
    FIELDS(Line)
    enum class Space { World, Screen };  // on the screen: pixels from its lower left corner, over the world
    Space m_Space = Space::World;
    std::vector<Vector3> m_Points;
    Ref<SceneObject> m_Frame;     // whose own space a world line's points are in; none is the world
    bool m_IsContinuous = true;   // else every two points are a piece of their own
    float m_Width = 1.0f;         // pixels
    bool m_WidthInWorld = false;  // units of the world instead
    // In units of the width: up to this gap pieces are joined, and up to this length their corners are
    // pointed.
    float m_WeldDistance = 2.0f;
    Color m_Color = Color::White();
    std::shared_ptr<const Texture> m_Texture;
    float m_TextureScale = 1.0f;  // 1 keeps the picture's shape, 0 stretches it over the whole line
    float m_TextureOffset = 0.0f;
    int m_SortingOrder = 0;

    // Shapes replace the points.
    void SetRectangle(Vector3 corner, Vector3 opposite);
    void SetArc(Vector3 center, float radius, float fromDegrees, float toDegrees, int pieces = 32);
    void SetCircle(Vector3 center, float radius, int pieces = 32);

    Box WorldBounds() const override;
    void Draw(DrawList& list) const override;
    void Paint(Painter& painter) const;

  private:
    void SetShape(const std::vector<Vector3>& points);
    // Texture places and colors follow from the ribbon alone.
    template <class Vertex, class Place>
    std::vector<Vertex> VerticesOf(const Ribbon& ribbon, float width, Place place) const;
    Ribbon MakeRibbon(const std::vector<RibbonPoint>& points, float width) const;
};

}  // namespace engine
