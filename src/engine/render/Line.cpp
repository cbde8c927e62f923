/*
 * Turns a list of points into a ribbon of textured triangles. Lines in the world go through Draw,
 * which projects the points to the screen, builds the ribbon there in pixels and converts its
 * vertices back at their depth; that is why it faces the camera. Lines on the screen go through
 * Paint, which an overlay calls for them. Both ways share MakeRibbon for the shape and VerticesOf
 * for color and texture.
 */
#include "engine/render/Line.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/render/Camera.h"
#include "engine/render/Painter.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/render/gl/DrawList.h"
#include "engine/render/gl/Ribbon.h"

namespace engine {

FIELDS_OF(Line, m_Space, m_Points, m_RelativeTo, m_IsContinuous, m_Width, m_WidthInWorld, m_WeldDistance,
          m_Color, m_Texture, m_TextureScale, m_TextureOffset, m_SortingOrder)

namespace {

// Lines on the screen are painted below the interface.
[[maybe_unused]] const bool isPainted = [] {
    AddOverlay(-100, [](Painter& painter) {
        // The drawables are searched again each time, so a line needs no registration of its own.
        // Paint itself skips the lines that are in the world.
        for (const Drawable* drawable : Drawable::All())
            if (const auto* line = dynamic_cast<const Line*>(drawable)) line->Paint(painter);
    });
    return true;
}();

}  // namespace

// Without m_IsContinuous, inner points are stored twice, because MakeRibbon then reads the list in
// pairs: A, B, C becomes A, B, B, C. So m_IsContinuous has to be set before the shape; changing it
// later leaves the points in the wrong layout.
void Line::SetShape(const std::vector<Vector3>& points) {
    m_Points.clear();
    for (size_t i = 0; i < points.size(); i++) {
        m_Points.push_back(points[i]);
        if (!m_IsContinuous && i > 0 && i + 1 < points.size()) m_Points.push_back(points[i]);
    }
}

void Line::SetRectangle(Vector3 corner, Vector3 opposite) {
    SetShape(
        {corner, {opposite.x, corner.y, corner.z}, opposite, {corner.x, opposite.y, opposite.z}, corner});
}

void Line::SetArc(Vector3 center, float radius, float fromDegrees, float toDegrees, int pieces) {
    std::vector<Vector3> points;
    // Both ends are included, so 4 pieces from 0 to 360 degrees give 5 points, and the last one
    // closes the circle. At least one piece is made, which also keeps the division below from
    // dividing by zero.
    for (int i = 0; i <= std::max(pieces, 1); i++) {
        const float fraction = static_cast<float>(i) / static_cast<float>(std::max(pieces, 1));
        const float angle = LerpUnclamped(fromDegrees, toDegrees, fraction) * DegreesToRadians;
        points.push_back(center + Vector3(Cos(angle), Sin(angle)) * radius);
    }
    SetShape(points);
}

void Line::SetCircle(Vector3 center, float radius, int pieces) {
    SetArc(center, radius, 0.0f, 360.0f, pieces);
}

Box Line::WorldBounds() const {
    // A line on the screen has no place in the world, so it gets an empty box at its object, as
    // does a line without points.
    if (m_Points.empty() || m_Space == Space::Screen) return {GetTransform().Position(), {}};
    Box box{m_Points.front(), {}};
    for (const Vector3 point : m_Points) box.Include(point);
    // A width in pixels has no fixed size in the world, so it doesn't enlarge the box.
    if (m_WidthInWorld) box.Expand(m_Width);
    return m_RelativeTo ? BoundsIn(m_RelativeTo->transform, box) : box;
}

// Separate pieces whose ends nearly meet are joined into one chain, so that they get a proper
// corner. With a width of 3 and a weld distance of 2, a gap of 5 is closed by dropping the next
// piece's first point, while a gap of 7 starts a new chain. An odd point at the end is ignored.
Ribbon Line::MakeRibbon(const std::vector<RibbonPoint>& points, float width) const {
    Ribbon ribbon;
    const float weld = m_WeldDistance * width;
    if (m_IsContinuous) {
        ribbon.Add(points, weld);
        return ribbon;
    }
    std::vector<RibbonPoint> chain;
    for (size_t i = 0; i + 1 < points.size(); i += 2) {
        if (!chain.empty() && Distance(chain.back().position, points[i].position) > weld) {
            ribbon.Add(chain, weld);
            chain.clear();
        }
        if (chain.empty()) chain.push_back(points[i]);
        chain.push_back(points[i + 1]);
    }
    ribbon.Add(chain, weld);
    return ribbon;
}

template <class Vertex, class Convert>
std::vector<Vertex> Line::VerticesOf(const Ribbon& ribbon, float width, Convert convert) const {
    const float aspect =
        m_Texture ? static_cast<float>(m_Texture->Width()) / static_cast<float>(m_Texture->Height()) : 1.0f;
    const float repeat = m_TextureScale > 0.0f ? m_TextureScale * aspect * width : ribbon.length;
    std::vector<Vertex> vertices;
    for (const Ribbon::Vertex& vertex : ribbon.vertices)
        vertices.push_back({convert(vertex),
                            {vertex.along / std::max(repeat, 1e-3f) + m_TextureOffset, vertex.across},
                            m_Color});
    return vertices;
}

void Line::Draw(DrawList& list) const {
    if (m_Space == Space::Screen || m_Points.size() < 2) return;
    const Camera& camera = list.GetCamera();
    std::vector<RibbonPoint> points;
    for (const Vector3 point : m_Points) {
        const Vector3 screen =
            camera.WorldToScreen(m_RelativeTo ? m_RelativeTo->transform.PointToWorld(point) : point);
        // A point behind a perspective camera has no position on the screen, so the whole line is left out.
        if (!camera.m_IsOrthographic && screen.z < camera.m_NearClip) return;
        // PixelSize is the size of a pixel in world units at that depth: a width of 0.5 at 0.01
        // per pixel gives 50 pixels.
        const float width = m_WidthInWorld ? m_Width / std::max(camera.PixelSize(screen.z), 1e-6f) : m_Width;
        points.push_back({screen.XY(), screen.z, width});
    }
    // Each point keeps its own width, but the weld distance and the texture's repetition need a
    // single one, so the first point's is used for the whole line.
    const float width = points.front().width;
    const Ribbon ribbon = MakeRibbon(points, width);
    const auto vertices = VerticesOf<WorldVertex>(ribbon, width, [&](const Ribbon::Vertex& vertex) {
        return camera.ScreenToWorld({vertex.position.x, vertex.position.y, vertex.depth});
    });
    const Vector3 first =
        m_RelativeTo ? m_RelativeTo->transform.PointToWorld(m_Points.front()) : m_Points.front();
    list.AddTriangles(m_Texture.get(), {m_SortingOrder, first}, vertices.data(), vertices.size(),
                      ribbon.indices.data(), ribbon.indices.size());
}

void Line::Paint(Painter& painter) const {
    if (m_Space != Space::Screen) return;
    std::vector<RibbonPoint> points;
    // The points are pixels already, so neither their z nor m_RelativeTo plays a part here.
    for (const Vector3 point : m_Points) points.push_back({point.XY(), 0.0f, m_Width});
    const Ribbon ribbon = MakeRibbon(points, m_Width);
    const auto vertices = VerticesOf<PaintVertex>(
        ribbon, m_Width, [](const Ribbon::Vertex& vertex) { return vertex.position; });
    painter.Triangles(m_Texture.get(), vertices.data(), vertices.size(), ribbon.indices.data(),
                      ribbon.indices.size());
}

}  // namespace engine
