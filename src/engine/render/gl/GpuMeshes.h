#pragma once

namespace engine {

class Mesh;

// Manages the copies of meshes on the graphics device.
class GpuMeshes {
  public:
    // Updates the copy, and binds it to the vertex attributes 0 to 4 (position, normal, texture coordinates,
    // color, weight of the second bone), 14 (second texture coordinates) and 15 (glow).
    static void Bind(const Mesh& mesh);
    // Does most of what the first Bind() would do. For threads that make a mesh.
    static void PrepareUpload(const Mesh& mesh);
    static void Release(const Mesh& mesh);  // may also be called without a graphics device
};

}  // namespace engine
