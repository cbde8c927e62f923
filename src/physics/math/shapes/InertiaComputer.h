#pragma once

#include <span>

#include "physics/math/shapes/PolygonShape.h"
#include "physics/math/shapes/TriangleShape.h"

namespace KeloPhysics {

struct InertiaInfo {
    Vec2 com;
    float area = 0.0f;
    float inertiaFactorAroundCom = 0.0f;  // the moment of inertia about `com`, per unit of mass
};

// Mass properties of polygons of even density.
namespace InertiaComputer {

// All shapes as one body. Only polygons count; the list may have empty entries.
InertiaInfo ComputeInfoFromShapes(std::span<const Shape* const> shapes);
InertiaInfo ComputeInfoFromPolygon(const PolygonShape& polygon);
InertiaInfo ComputeInfoFromCircle(const PolygonShape& circle);      // one vertex
InertiaInfo ComputeInfoFromValidPolygon(const PolygonShape& poly);  // three vertices or more

// These three return the area. `inertiaFactor` becomes the moment of inertia about v0, per unit of mass.
float CalcPolygon_Layered_AreaAndCom(const PolygonShape& poly, Vec2& com);
float CalcTriangleAreaAndCom(const TriangleShape& tri, Vec2& com);
float CalcTriangleInertiaAroundV0(const TriangleShape& tri, float& inertiaFactor);

}  // namespace InertiaComputer

}  // namespace KeloPhysics
