#pragma once

// What the graphics device runs for each vertex and each pixel of the world. Colors are multiplied by their
// alpha throughout.
namespace engine::Shaders {

extern const char MeshVertex[];
extern const char Air[];  // goes before the fragments of meshes and water
extern const char MeshFragment[];
extern const char WaterVertex[];
extern const char WaterFragment[];
extern const char TriangleVertex[];
extern const char TriangleFragment[];
extern const char WholeVertex[];  // covers the whole picture
extern const char SkyFragment[];
extern const char PostProcessingFragment[];

}  // namespace engine::Shaders
