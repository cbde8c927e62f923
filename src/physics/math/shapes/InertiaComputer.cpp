#include "physics/math/shapes/InertiaComputer.h"

#include <cmath>
#include <vector>

#include "engine/core/Assert.h"

namespace KeloPhysics::InertiaComputer {

using Zv::Mathf::MinDenominator;

InertiaInfo ComputeInfoFromShapes(std::span<const Shape* const> shapes) {
    std::vector<InertiaInfo> parts;
    InertiaInfo whole;
    for (const Shape* shape : shapes) {
        if (!shape || shape->type != Shape::Type::Polygon) continue;
        const InertiaInfo part = ComputeInfoFromPolygon(static_cast<const PolygonShape&>(*shape));
        parts.push_back(part);
        whole.com += part.com * part.area;
        whole.area += part.area;
    }
    const bool hasArea = whole.area > MinDenominator;
    if (hasArea) whole.com = whole.com / whole.area;

    // Per unit of mass, the inertia of a part about another point than its own centre of mass is larger by
    // the squared distance between the two.
    float total = 0.0f;
    for (const InertiaInfo& part : parts)
        total += part.area * (part.inertiaFactorAroundCom + (part.com - whole.com).sqrMagnitude());
    whole.inertiaFactorAroundCom = hasArea ? total / whole.area : total;
    return whole;
}

InertiaInfo ComputeInfoFromPolygon(const PolygonShape& polygon) {
    if (polygon.verts.size() == 1) return ComputeInfoFromCircle(polygon);
    if (polygon.verts.size() < 3) return {};
    return ComputeInfoFromValidPolygon(polygon);
}

InertiaInfo ComputeInfoFromCircle(const PolygonShape& circle) {
    ASSERT(circle.verts.size() == 1);
    const float radiusSquared = circle.radius * circle.radius;
    return {circle.verts[0], radiusSquared * 3.1415927f, radiusSquared * 0.5f};
}

// Adds up the triangles between the centre of mass and each side.
InertiaInfo ComputeInfoFromValidPolygon(const PolygonShape& poly) {
    ASSERT(poly.verts.size() >= 3);
    InertiaInfo info;
    info.area = CalcPolygon_Layered_AreaAndCom(poly, info.com);
    float sumArea = 0.0f;
    float sumInertia = 0.0f;
    Vec2 previous = poly.verts.back();
    for (Vec2 vertex : poly.verts) {
        float factor;
        const float area = CalcTriangleInertiaAroundV0({info.com, previous, vertex}, factor);
        sumArea += area;
        sumInertia += area * factor;
        previous = vertex;
    }
    if (sumArea > 0.0f) info.inertiaFactorAroundCom = sumInertia / sumArea;
    return info;
}

float CalcPolygon_Layered_AreaAndCom(const PolygonShape& poly, Vec2& com) {
    ASSERT(poly.verts.size() >= 3);
    const size_t count = poly.verts.size();
    const Vec2 apex = poly.verts[count - 2];
    Vec2 previous = poly.verts[count - 1];
    float sumArea = 0.0f;
    Vec2 sumCom;
    for (size_t i = 0; i + 2 < count; ++i) {
        Vec2 triangleCom;
        const float area = CalcTriangleAreaAndCom({apex, previous, poly.verts[i]}, triangleCom);
        sumCom += triangleCom * area;
        sumArea += area;
        previous = poly.verts[i];
    }
    // A polygon whose vertices lie on one line has no area, and adds nothing to its body.
    com = sumArea > 0.0f ? sumCom / sumArea : apex;
    return sumArea;
}

float CalcTriangleAreaAndCom(const TriangleShape& tri, Vec2& com) {
    com = (tri.v0 + tri.v1 + tri.v2) * 0.33333334f;
    return std::fabs(Cross(tri.v1 - tri.v0, tri.v2 - tri.v0)) * 0.5f;
}

// With a and b as the two sides that meet at v0, the inertia of a triangle of even density about v0 is, per
// unit of mass,
//
//     (a * a + a * b + b * b) / 6
float CalcTriangleInertiaAroundV0(const TriangleShape& tri, float& inertiaFactor) {
    const Vec2 a = tri.v1 - tri.v0;
    const Vec2 b = tri.v2 - tri.v0;
    const float doubleArea = std::fabs(Cross(a, b));
    const float area = doubleArea * 0.5f;
    const float squares = a.x * a.x + a.x * b.x + b.x * b.x + a.y * a.y + a.y * b.y + b.y * b.y;
    inertiaFactor = area == 0.0f ? 0.0f : doubleArea * (squares * 0.083333336f) / area;
    return area;
}

}  // namespace KeloPhysics::InertiaComputer
