#pragma once

#include <memory>

namespace engine {
class Texture;
}

namespace Utils {

std::shared_ptr<engine::Texture> ScaleTexture(const engine::Texture& source, int targetWidth,
                                              int targetHeight);

}  // namespace Utils
