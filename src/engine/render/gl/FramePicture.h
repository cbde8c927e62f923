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
    // Keeps the resolved picture apart from those to come.
    void Keep();
    // Draws the resolved picture into the bound target, at `place` in its pixels. If it isn't opaque, the one
    // that was kept shines through.
    void Show(const Rect& place, float opacity) const;
    uint32_t PlainFramebuffer() const { return m_Plain.framebuffer; }
    int Width() const { return m_Width; }
    int Height() const { return m_Height; }

  private:
    // Without multisampling.
    struct Plain {
        uint32_t framebuffer = 0;
        uint32_t texture = 0;
        int width = 0, height = 0;
    };

    void Make();
    void MakePlain();

    int m_Width = 0;
    int m_Height = 0;
    int m_Samples = 0;
    uint32_t m_Sampled = 0;
    uint32_t m_Buffers[2] = {};  // color, depth
    Plain m_Plain, m_Kept;
};

}  // namespace engine
