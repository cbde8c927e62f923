#pragma once

namespace engine {

class Mesh;

// The graphics device's copies of meshes.
class MeshMemory {
  public:
    // Brings the copy up to date, and makes it the source of vertices 0 to 4: position, normal, place in the
    // texture, color, weight of the second bone.
    static void Bind(const Mesh& mesh);
    static void Release(const Mesh& mesh);  // also without a device
};

}  // namespace engine
