#pragma once

#include <cstdint>

namespace engine {

struct Rect;

// The off-screen picture into which cameras draw. Its antialiasing depends on the player's graphics quality.
class RenderTarget {
  public:
    // If this is set before Bind(), drawing sends meshes and textures to the graphics device as always, but
    // no pixel is filled.
    bool discardsPixels = false;

    // Sets the size of the picture, and makes it the target of all drawing.
    void Bind(int width, int height);
    // Copies the picture into a texture without multisampling, and returns the texture. Later drawing still
    // goes into the multisampled picture.
    uint32_t Resolve();
    // Keeps the resolved picture, so that the next ones can fade in over it.
    void KeepAsPrevious();
    // Draws the resolved picture into the bound target, at `rect` in its pixels. If it isn't opaque, the
    // previous one shines through.
    void Show(const Rect& rect, float opacity) const;
    uint32_t ResolvedFramebuffer() const { return m_Resolved.framebuffer; }
    int Width() const { return m_Width; }
    int Height() const { return m_Height; }

  private:
    // Without multisampling.
    struct Resolved {
        uint32_t framebuffer = 0;
        uint32_t texture = 0;
        int width = 0, height = 0;
    };

    void Make();
    void MakeResolved();

    int m_Width = 0;
    int m_Height = 0;
    int m_Samples = 0;
    uint32_t m_Multisampled = 0;
    uint32_t m_Buffers[2] = {};  // color, depth
    Resolved m_Resolved, m_Previous;
};

}  // namespace engine
