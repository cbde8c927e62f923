#pragma once

#include <memory>

#include "engine/core/Files.h"

namespace engine {
class Texture;
}

// The picture that goes with a level to the workshop: what its author sees, but for the bridge, whose layers
// the camera leaves out so as not to give the solution away.
class WorkshopPreview {
  public:
    static constexpr int PREVIEW_IMAGE_WIDTH = 512;
    static constexpr int PREVIEW_IMAGE_HEIGHT = 288;

    // The latest picture, and the same as a PNG.
    static inline std::shared_ptr<engine::Texture> m_PreviewTexture2D;
    static inline engine::Bytes m_PreviewBytes;

    static void Init();
    static void Create();  // of the level that is loaded
};
