#pragma once

#include <cstdint>

namespace engine {

// The off-screen picture that all drawing goes into, with as many samples in each pixel as the quality asks
// for.
class FramePicture {
  public:
    // Makes it as large as asked and the place where drawing goes.
    void Bind(int width, int height);
    // Mixes the samples into a plain picture and gives that as a texture. Drawing then goes on where it was.
    uint32_t Resolve();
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
