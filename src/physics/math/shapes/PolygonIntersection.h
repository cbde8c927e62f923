#pragma once

#include "physics/math/shapes/PolygonCollisionProcess.h"

// Overlap, distance and closest points of convex polygons. Where two of them are nearest is told by a
// feature: a side of one and a vertex of the other.
namespace Kelo::Collide::PolygonIntersection {

using KeloPhysics::Feature;

ClosestPointProcess CalcClosestPoint(const PolygonCollisionProcess& process);
// Finds the side in front of which the other polygon stands farthest, and the vertex nearest to it. Sides and
// vertices that are nearly as good count as equal, so that shapes at rest keep their feature.
Feature CalcClosestFeature_Faster(const PolygonCollisionProcess& process, float& signedDistance);
// Does that with exact comparisons. It is only there to measure the faster one against it.
Feature CalcClosestFeature(const PolygonCollisionProcess& process, float& signedDistance);
// The closest points at one feature, whose separation (without the radii) is known.
ClosestPointProcess CalcClosestPoint_FromEdgeFeature(Feature f, float separation,
                                                     const PolygonCollisionProcess& process);
// The distance of the rounded surfaces, measured at one feature.
float CalcFeatureDistance(Feature f, const PolygonCollisionProcess& process, Vec2& normal);
// The direction from A to B in which the feature keeps them apart.
Vec2 FeatureNormal_NotNormalized(Feature f, const PolygonCollisionProcess& process);

// Ignores the radii. Polygons that only touch do not overlap.
bool Overlap(const PolygonView& polygonA, const Transform2& wTa, const PolygonView& polygonB,
             const Transform2& wTb);

}  // namespace Kelo::Collide::PolygonIntersection
