#pragma once

#include <cstdint>
#include <vector>

namespace engine {

class Texture;

// Manages the copies of textures on the graphics device. Their colors are multiplied by alpha, so that
// transparent edges have no fringes.
class GpuTextures {
  public:
    // Updates the copy and returns its handle. Null gives a white texture.
    static uint32_t Handle(const Texture* texture);
    // What Handle() sends of a new texture. Another thread can make it, see Texture::Preload().
    static std::vector<uint32_t> PrepareUpload(const Texture& texture);
    static void Release(const Texture& texture);  // may also be called without a graphics device
    // Copies the pixels of a framebuffer into a texture of the same size.
    static void ReadBack(Texture& texture, uint32_t framebuffer);
};

}  // namespace engine
