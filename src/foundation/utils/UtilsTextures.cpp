#include "foundation/utils/UtilsTextures.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/render/Texture.h"

namespace {

// Where a new pixel lies in the old picture, along one side of it: between two neighbors, whose offsets are
// in bytes.
struct PixelPlace {
    size_t first, second;
    float way;  // from the first to the second one, 0 to 1
};

std::vector<PixelPlace> PlacesOfPixels(int targetSize, int size, int bytesPerPixel) {
    std::vector<PixelPlace> places;
    for (int i = 0; i < targetSize; i++) {
        const float place = static_cast<float>(i) / static_cast<float>(targetSize) * static_cast<float>(size);
        const float first = std::floor(place - 0.5f);
        const auto offset = [&](int pixel) {
            return static_cast<size_t>(std::clamp(pixel, 0, size - 1)) * static_cast<size_t>(bytesPerPixel);
        };
        places.push_back(
            {offset(static_cast<int>(first)), offset(static_cast<int>(first) + 1), place - 0.5f - first});
    }
    return places;
}

}  // namespace

namespace Utils {

std::shared_ptr<engine::Texture> ScaleTexture(const engine::Texture& source, int targetWidth,
                                              int targetHeight) {
    auto scaled = std::make_shared<engine::Texture>(targetWidth, targetHeight);
    scaled->hasMipmaps = true;
    const std::vector<PixelPlace> columns = PlacesOfPixels(targetWidth, source.Width(), 4);
    const std::vector<PixelPlace> rows = PlacesOfPixels(targetHeight, source.Height(), 4 * source.Width());
    uint8_t* channel = scaled->Pixels();
    for (const PixelPlace& row : rows) {
        const uint8_t* below = source.Pixels() + row.first;
        const uint8_t* above = source.Pixels() + row.second;
        for (const PixelPlace& column : columns)
            for (size_t i = 0; i < 4; i++) {
                const auto between = [&](const uint8_t* pixels) {
                    const float left = pixels[column.first + i], right = pixels[column.second + i];
                    return left + (right - left) * column.way;
                };
                const float low = between(below), high = between(above);
                *channel++ = static_cast<uint8_t>(low + (high - low) * row.way + 0.5f);
            }
    }
    scaled->Upload();
    return scaled;
}

}  // namespace Utils
