#pragma once

#include "engine/core/Random.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"

// Changes to a mesh whose shape is complete. It must have a normal, texture coordinates and a color for each
// vertex, like everything that MeshMaker.h adds.
namespace engine {

class Mesh;

Random RandomAt(Vector3 position);  // random numbers that are always the same for the same place

// Multiplies the mesh's colors by `top` at its highest point, by `foot` at its lowest, and by a mixture in
// between.
void Paint(Mesh& mesh, Color top, Color foot);
// Makes a body of this depth narrower from front to back. `farScale` is the size of the far face, relative to
// the near one.
void Taper(Mesh& mesh, float depth, Vector2 farScale);
void Roughen(Mesh& mesh, float distance);  // moves vertices randomly; those at the same place stay together
// Makes each triangle a flat facet; `mottle` is how much they differ in brightness.
void BreakIntoFacets(Mesh& mesh, float mottle);
// Moves transparent triangles to the end; see Mesh::transparentIndexCount.
void MoveTransparentLast(Mesh& mesh);

// How a copy differs from the original.
struct MeshCopy {
    Vector3 position;
    Quaternion rotation;
    Vector3 scale{1.0f, 1.0f, 1.0f};
    float brightness = 1.0f;
};
void AddCopy(Mesh& mesh, const Mesh& other, const MeshCopy& copy);

}  // namespace engine
