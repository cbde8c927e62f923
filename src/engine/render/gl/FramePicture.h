#pragma once

#include <cstdint>

namespace engine {

struct Rect;

// The off-screen picture into which cameras draw. Its antialiasing depends on the player's graphics quality.
class FramePicture {
  public:
    // If this is set before Bind(), drawing sends meshes and textures to the graphics device as always, but
    // no pixel is filled.
    bool isUnseen = false;

    // Sets the size of the picture, and makes it the target of all drawing.
    void Bind(int width, int height);
    // Copies the picture into a texture without multisampling, and returns the texture. Later drawing still
    // goes into the multisampled picture.
    uint32_t Resolve();
    // Draws the resolved picture into the bound target, at `place` in its pixels.
    void Show(const Rect& place) const;
    uint32_t PlainFramebuffer() const { return m_Plain; }
    int Width() const { return m_Width; }
    int Height() const { return m_Height; }

  private:
    void Make();

    int m_Width = 0;
    int m_Height = 0;
    int m_Samples = 0;
    uint32_t m_Sampled = 0;
    uint32_t m_Buffers[2] = {};  // color, depth
    uint32_t m_Plain = 0;
    uint32_t m_PlainTexture = 0;
};

}  // namespace engine
