#pragma once

#include <cstdint>

namespace engine {

class Texture;

// The graphics device's copies of textures. Colors are multiplied by their alpha on the way, so that pictures
// have no fringes where they end.
class TextureMemory {
  public:
    // Brings the copy up to date. Null gives a white one.
    static uint32_t Handle(const Texture* texture);
    static void Release(const Texture& texture);  // also without a device
    // From a plain picture of the texture's size into its own pixels.
    static void ReadBack(Texture& texture, uint32_t framebuffer);
};

}  // namespace engine
