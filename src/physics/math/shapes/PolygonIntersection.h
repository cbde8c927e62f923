#pragma once

#include "physics/math/shapes/PolygonCollisionProcess.h"

// Overlap, distance and closest points of convex polygons. A Feature says where two polygons are nearest: at
// a side of one and a vertex of the other.
namespace Kelo::Collide::PolygonIntersection {

using KeloPhysics::Feature;

ClosestPointProcess CalcClosestPoint(const PolygonCollisionProcess& process);
// Finds the side that has the other polygon farthest in front of it, and the vertex nearest to that side.
// `signedDistance` becomes their distance, without the radii. Sides and vertices that are nearly as good
// count as equal, so that shapes at rest keep their feature.
Feature CalcClosestFeature_Faster(const PolygonCollisionProcess& process, float& signedDistance);
// Does the same with exact comparisons. Only there to check CalcClosestFeature_Faster against it.
Feature CalcClosestFeature(const PolygonCollisionProcess& process, float& signedDistance);
// The closest points at one feature, whose separation (without the radii) is known.
ClosestPointProcess CalcClosestPoint_FromEdgeFeature(Feature f, float separation,
                                                     const PolygonCollisionProcess& process);
// The distance of the rounded surfaces, measured at one feature. `normal` becomes the direction from A to B
// there.
float CalcFeatureDistance(Feature f, const PolygonCollisionProcess& process, Vec2& normal);
// The direction from A to B in which the feature keeps them apart.
Vec2 FeatureNormal_NotNormalized(Feature f, const PolygonCollisionProcess& process);

// Whether two polygons overlap, without their radii. Polygons that only touch don't.
bool Overlap(const PolygonView& polygonA, const Transform2& wTa, const PolygonView& polygonB,
             const Transform2& wTb);

}  // namespace Kelo::Collide::PolygonIntersection
