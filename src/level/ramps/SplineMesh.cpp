/*
 * Sweeps the rectangular cross-section of each bar along a curve and joins the results into one
 * mesh. The curve is sampled at evenly spaced parameters, and neighbouring cross-sections are
 * connected by four quads. A quad at each end closes the bar. Samples are converted to the
 * component's local coordinates before the section is built.
 */
#include "level/ramps/SplineMesh.h"

#include <array>

#include "engine/content/FieldValues.h"
#include "engine/math/SplineCurve.h"
#include "engine/render/Mesh.h"

using engine::Vector3;

FIELDS_OF(SplineMeshBar, bottom, top, front, back, color, otherColor)
FIELDS_OF(SplineMesh, m_NumSegments, m_Bars)

namespace {

using Quad = std::array<Vector3, 4>;

// Quads don't share vertices, so that each is lit as a flat face.
void AddQuad(engine::Mesh& mesh, const Quad& corners, engine::Color color) {
    // Indices count from the start of the whole mesh. For the second quad `first` is 4, which
    // gives the triangles 4, 5, 6 and 4, 6, 7.
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    mesh.vertices.insert(mesh.vertices.end(), corners.begin(), corners.end());
    mesh.colors.insert(mesh.colors.end(), corners.size(), color);
    for (const uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) mesh.triangles.push_back(first + corner);
}

// The corners start at the lower front and run clockwise, seen from the start of the bar.
Quad CrossSection(const SplineMeshBar& bar, Vector3 center, Vector3 up) {
    const Vector3 low = center + up * bar.bottom, high = center + up * bar.top;
    const Vector3 front(0.0f, 0.0f, bar.front), back(0.0f, 0.0f, bar.back);
    return {low + front, high + front, high + back, low + back};
}

}  // namespace

std::shared_ptr<engine::Mesh> SplineMesh::Build(const engine::SplineCurve& curve) const {
    // At least one segment, because sectionAt divides by this number.
    const int segments = std::max(m_NumSegments, 1);
    const auto sectionAt = [&](const SplineMeshBar& bar, int corner) {
        const auto sample = curve.Evaluate(static_cast<float>(corner) / static_cast<float>(segments));
        const Vector3 along = GetTransform().DirectionToLocal(sample.direction);
        // The up vector is the direction turned by 90 degrees to the left: (1, 0) gives (0, 1). A
        // curve that ran from right to left would have its bars on the underside.
        return CrossSection(bar, GetTransform().PointToLocal(sample.position), {-along.y, along.x});
    };
    auto mesh = std::make_shared<engine::Mesh>();
    for (const SplineMeshBar& bar : m_Bars) {
        Quad from = sectionAt(bar, 0);
        // The corners are reversed so that this end faces away from the bar. The other end keeps
        // their order because it faces the opposite way.
        AddQuad(*mesh, {from[3], from[2], from[1], from[0]}, bar.color);
        for (int i = 1; i <= segments; i++) {
            const Quad to = sectionAt(bar, i);
            for (size_t side = 0; side < 4; side++) {
                // Side 3 connects the last corner with corner 0 and so closes the ring.
                const size_t next = (side + 1) % 4;
                AddQuad(*mesh, {from[side], from[next], to[next], to[side]},
                        i % 2 ? bar.color : bar.otherColor);
            }
            from = to;
        }
        AddQuad(*mesh, from, bar.color);
    }
    mesh->RecalculateNormals();
    mesh->RecalculateBounds();
    return mesh;
}
