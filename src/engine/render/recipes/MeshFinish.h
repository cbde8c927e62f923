#pragma once

#include "engine/core/Dice.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"

// What is done to a mesh that has its shape. It must have a normal, a texture place and a color for each
// vertex, as all have that MeshMaker.h makes.
namespace engine {

class Mesh;

Dice DiceAt(Vector3 place);  // the same for the same place

// Multiplies its colors: by one at the top, by the other at the foot, and by a blend in between.
void Paint(Mesh& mesh, Color top, Color foot);
// Narrows a body of this depth, from its near face to this share of it at the far one.
void Taper(Mesh& mesh, float depth, Vector2 share);
void Roughen(Mesh& mesh, float distance);  // vertices in one place stay together
void BreakIntoFacets(Mesh& mesh, float mottle);
void PutSeeThroughLast(Mesh& mesh);

struct MeshCopy {
    Vector3 position;
    Quaternion rotation;
    Vector3 scale{1.0f, 1.0f, 1.0f};
    float brightness = 1.0f;
};
void AddCopy(Mesh& mesh, const Mesh& other, const MeshCopy& copy);

}  // namespace engine
