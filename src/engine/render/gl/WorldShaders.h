#pragma once

// The shaders for the world, in GLSL. Colors are multiplied by their alpha everywhere.
namespace engine::Shaders {

extern const char MeshVertex[];
extern const char Air[];  // put before the fragment shaders of meshes and water
extern const char MeshFragment[];
extern const char WaterVertex[];
extern const char WaterFragment[];
extern const char TriangleVertex[];
extern const char TriangleFragment[];
extern const char FullScreenVertex[];  // for one triangle that covers the whole viewport
extern const char SkyFragment[];
extern const char PostProcessingFragment[];

}  // namespace engine::Shaders
