#include "engine/render/FlatView.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <span>
#include <utility>

#include "engine/math/Box.h"
#include "engine/math/Numbers.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

constexpr float NothingBehind = std::numeric_limits<float>::infinity();

// Lights a surface from the upper left. A surface that faces the viewer keeps its color.
Color Shaded(Color color, Color tint, Vector3 normal) {
    const float light = 0.72f + 0.37f * std::max(Dot(normal, {-0.35f, 0.55f, -0.76f}), 0.0f);
    return {color.r * tint.r * light, color.g * tint.g * light, color.b * tint.b * light};
}

// Simplifies a path: adds its first point, and those that are needed so that nothing deviates from the
// original by more than the tolerance. The last point is left out.
void AddSimplified(std::vector<Vector2>& kept, std::span<const Vector2> path, float tolerance) {
    const Vector2 direction = (path.back() - path.front()).Normalized();
    size_t farthest = 0;
    float maxDistance = tolerance;
    for (size_t i = 1; i + 1 < path.size(); i++) {
        const float distance = std::fabs(Cross(direction, path[i] - path.front()));
        if (distance <= maxDistance) continue;
        maxDistance = distance;
        farthest = i;
    }
    if (farthest == 0) return kept.push_back(path.front());
    AddSimplified(kept, path.first(farthest + 1), tolerance);
    AddSimplified(kept, path.subspan(farthest), tolerance);
}

}  // namespace

FlatView::FlatView(const SceneObject& root, Quaternion turn) {
    Gather(root, root, turn);
    if (m_Triangles.empty()) return;
    Box box{m_Corners[m_Triangles.front()].position, {}};
    for (const uint32_t corner : m_Triangles) box.Include(m_Corners[corner].position);
    constexpr int Margin = 4;
    m_PixelSize = std::max({box.Size().x, box.Size().y, 1e-3f}) / (Size - 2 * Margin);
    m_Origin = box.center.XY() - Vector2(Size, Size) * (m_PixelSize / 2.0f);
    for (Corner& corner : m_Corners)
        corner.position = {(corner.position.XY() - m_Origin) / m_PixelSize, corner.position.z};
}

const FlatView::Pixels& FlatView::Filled() const {
    if (m_Pixels) return *m_Pixels;
    Pixels& pixels = m_Pixels.emplace();
    pixels.depths.assign(Size * Size, NothingBehind);
    for (size_t i = 0; i < m_Triangles.size(); i += 3) Fill(pixels, &m_Triangles[i]);
    return pixels;
}

// Adds the opaque triangles of the object and of all below it, in the coordinates of the picture: the root's
// local space, rotated by `turn`.
void FlatView::Gather(const SceneObject& object, const SceneObject& root, Quaternion turn) {
    for (const SceneObject* child : object.Children())
        if (child->IsActive()) Gather(*child, root, turn);
    const auto* renderer = object.Get<MeshRenderer>();
    if (!renderer || !renderer->m_Mesh) return;
    const Material* material = renderer->m_Material.get();
    if (material && material->m_Color.a < 1.0f) return;
    const Mesh& mesh = *renderer->m_Mesh;
    const Quaternion facing = turn * root.transform.Rotation().Inverse() * object.transform.Rotation();
    const auto positionOf = [&](Vector3 vertex) {
        return turn * root.transform.PointToLocal(object.transform.PointToWorld(vertex));
    };
    const Vector3 origin = positionOf({});
    const Vector3 x = positionOf({1.0f, 0.0f}) - origin, y = positionOf({0.0f, 1.0f}) - origin,
                  z = positionOf({0.0f, 0.0f, 1.0f}) - origin;
    const auto first = static_cast<uint32_t>(m_Corners.size());
    for (size_t i = 0; i < mesh.vertices.size(); i++) {
        const Vector3 vertex = mesh.vertices[i];
        m_Corners.push_back(
            {origin + x * vertex.x + y * vertex.y + z * vertex.z,
             Shaded(mesh.colors.empty() ? Color::White() : mesh.colors[i],
                    material ? material->m_Color : Color::White(), facing * mesh.normals[i])});
    }
    for (const uint32_t corner : mesh.triangles) m_Triangles.push_back(first + corner);
}

void FlatView::Fill(Pixels& pixels, const uint32_t* triangle) const {
    const Corner* const corners[] = {&m_Corners[triangle[0]], &m_Corners[triangle[1]],
                                     &m_Corners[triangle[2]]};
    const Vector3 a = corners[0]->position, b = corners[1]->position, c = corners[2]->position;
    const float area = Cross((b - a).XY(), (c - a).XY());
    if (std::fabs(area) < 1e-4f) return;
    const auto pixel = [](float position) { return Clamp(static_cast<int>(position), 0, Size - 1); };
    const int left = pixel(std::min({a.x, b.x, c.x})), right = pixel(std::max({a.x, b.x, c.x}));
    const int bottom = pixel(std::min({a.y, b.y, c.y})), top = pixel(std::max({a.y, b.y, c.y}));
    for (int y = bottom; y <= top; y++) {
        for (int x = left; x <= right; x++) {
            const Vector2 fromA =
                Vector2(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f) - a.XY();
            const float weightB = Cross(fromA, (c - a).XY()) / area,
                        weightC = Cross((b - a).XY(), fromA) / area;
            const float weightA =
                1.0f - weightB - weightC;  // the share of each corner in the middle of this pixel
            const float depth = a.z * weightA + b.z * weightB + c.z * weightC;
            const auto index = static_cast<size_t>(y * Size + x);
            if (std::min({weightA, weightB, weightC}) < -1e-4f || depth >= pixels.depths[index]) continue;
            pixels.depths[index] = depth;
            const auto mixed = [&](float Color::*channel) {
                return corners[0]->color.*channel * weightA + corners[1]->color.*channel * weightB +
                       corners[2]->color.*channel * weightC;
            };
            pixels.colors[index] = {mixed(&Color::r), mixed(&Color::g), mixed(&Color::b)};
        }
    }
}

float FlatView::CoveredHeight() const {
    int rows = 0;
    for (int y = 0; y < Size; y++) {
        int x = 0;
        while (x < Size && !IsCovered(x, y)) x++;
        rows += x < Size;
    }
    return static_cast<float>(rows) / Size;
}

bool FlatView::IsCovered(int x, int y) const {
    return x >= 0 && y >= 0 && x < Size && y < Size &&
           Filled().depths[static_cast<size_t>(y * Size + x)] != NothingBehind;
}

// Each pixel is the mean of four drawn ones, which gives smooth edges.
std::shared_ptr<Texture> FlatView::Picture() const {
    auto picture = std::make_shared<Texture>(Size / 2, Size / 2);
    picture->hasMipmaps = true;
    for (int y = 0; y < Size; y += 2) {
        for (int x = 0; x < Size; x += 2) {
            Color mean = Color::Clear();
            float covered = 0.0f;
            for (int i = 0; i < 4; i++) {
                if (!IsCovered(x + i % 2, y + i / 2)) continue;
                covered += 1.0f;
                mean = Lerp(mean, Filled().colors[static_cast<size_t>((y + i / 2) * Size + x + i % 2)],
                            1.0f / covered);
            }
            picture->SetPixel(x / 2, y / 2, mean.WithAlpha(covered / 4.0f));
        }
    }
    return picture;
}

std::shared_ptr<Mesh> FlatView::Drawing() const {
    // The share of the model's depth that is kept, so that the front still hides the back.
    constexpr float Flatness = 0.01f;
    auto drawing = std::make_shared<Mesh>();
    for (const Corner& corner : m_Corners) {
        drawing->vertices.emplace_back(m_Origin + corner.position.XY() * m_PixelSize,
                                       corner.position.z * Flatness);
        drawing->colors.push_back(corner.color);
    }
    drawing->triangles = m_Triangles;
    drawing->normals.assign(m_Corners.size(), {0.0f, 0.0f, -1.0f});
    drawing->RecalculateBounds();
    return drawing;
}

// Follows the border of the covered area, with the covered pixels to the left. Starts at the lowest covered
// pixel in the middle column.
std::vector<Vector2> FlatView::Border() const {
    int startY = 0;
    while (startY < Size && !IsCovered(Size / 2, startY)) startY++;
    if (startY == Size) return {};
    std::vector<Vector2> border;
    int x = Size / 2, y = startY, dx = 1, dy = 0;
    // Looks at the next pixel to the left (side 1) or to the right (side -1) of the way.
    const auto isCoveredAhead = [&](int side) {
        return IsCovered(x + (dx - side * dy - 1) / 2, y + (dy + side * dx - 1) / 2);
    };
    do {
        border.emplace_back(static_cast<float>(x), static_cast<float>(y));
        x += dx;
        y += dy;
        const int turn = !isCoveredAhead(1) ? 1 : isCoveredAhead(-1) ? -1 : 0;
        if (turn != 0) dy = turn * std::exchange(dx, -turn * dy);
    } while (x != Size / 2 || y != startY || dx != 1);
    return border;
}

std::vector<Vector2> FlatView::Outline() const {
    std::vector<Vector2> border = Border(), outline;
    if (border.empty()) return outline;
    border.push_back(border.front());
    const size_t half = border.size() / 2;
    constexpr float Tolerance = 1.2f;  // in pixels; a slanted edge has steps that are smaller than this
    AddSimplified(outline, std::span(border).first(half + 1), Tolerance);
    AddSimplified(outline, std::span(border).subspan(half), Tolerance);
    for (Vector2& point : outline) point = m_Origin + point * m_PixelSize;
    return outline;
}

}  // namespace engine
