#pragma once

#include <memory>

#include "engine/core/Files.h"

namespace engine {
class Texture;
}

// Makes the picture that is published with a level. It shows what the author sees, but without the bridge,
// which would give the solution away: the preview camera doesn't draw its layers.
class WorkshopPreview {
  public:
    static constexpr int PREVIEW_IMAGE_WIDTH = 512;
    static constexpr int PREVIEW_IMAGE_HEIGHT = 288;

    // The latest picture, as a texture and as a PNG.
    static inline std::shared_ptr<engine::Texture> m_PreviewTexture2D;
    static inline engine::Bytes m_PreviewBytes;

    static void Init();
    static void Create();  // of the level that is loaded
};
