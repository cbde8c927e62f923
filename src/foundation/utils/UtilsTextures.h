#pragma once

#include <memory>

namespace engine {
class Texture;
}

namespace Utils {

// Returns a resampled copy with mipmaps, ready to be drawn.
std::shared_ptr<engine::Texture> ScaleTexture(const engine::Texture& source, int targetWidth,
                                              int targetHeight);

}  // namespace Utils
