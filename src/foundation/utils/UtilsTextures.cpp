#include "foundation/utils/UtilsTextures.h"

#include "engine/render/Texture.h"

namespace Utils {

std::shared_ptr<engine::Texture> ScaleTexture(const engine::Texture& source, int targetWidth,
                                              int targetHeight) {
    auto scaled = std::make_shared<engine::Texture>(targetWidth, targetHeight);
    scaled->hasMipmaps = true;
    const float width = static_cast<float>(targetWidth), height = static_cast<float>(targetHeight);
    for (int y = 0; y < targetHeight; ++y)
        for (int x = 0; x < targetWidth; ++x)
            scaled->SetPixel(x, y,
                             source.Sample({static_cast<float>(x) / width, static_cast<float>(y) / height}));
    scaled->Upload();
    return scaled;
}

}  // namespace Utils
