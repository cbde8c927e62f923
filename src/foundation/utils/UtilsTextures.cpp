/*
 * Resizes an image by blending the four source pixels around each new one. SamplesAlong finds the
 * neighbors and their weights once for each column and row, so the inner loop just reads and mixes
 * bytes. A row's offset and a column's offset add up to the place of a pixel. MarkDirty follows
 * once all pixels are written.
 */
#include "foundation/utils/UtilsTextures.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/render/Texture.h"

namespace {

// Where a new pixel lies in the old image, along one side of it: between two neighbors, whose offsets are in
// bytes.
struct PixelSample {
    size_t first, second;
    float fraction;  // from the first to the second one, 0 to 1
};

std::vector<PixelSample> SamplesAlong(int targetSize, int size, int bytesPerPixel) {
    std::vector<PixelSample> samples;
    for (int i = 0; i < targetSize; i++) {
        const float coord = static_cast<float>(i) / static_cast<float>(targetSize) * static_cast<float>(size);
        // Pixel centers lie at half coordinates. Shrinking 4 pixels to 2, i = 1 gives coord 2,
        // first 1 and fraction 0.5, an even mix of pixels 1 and 2.
        const float first = std::floor(coord - 0.5f);
        const auto offset = [&](int pixel) {
            // At the borders the outermost pixel is repeated: -1 becomes 0.
            return static_cast<size_t>(std::clamp(pixel, 0, size - 1)) * static_cast<size_t>(bytesPerPixel);
        };
        samples.push_back(
            {offset(static_cast<int>(first)), offset(static_cast<int>(first) + 1), coord - 0.5f - first});
    }
    return samples;
}

}  // namespace

namespace Utils {

std::shared_ptr<engine::Texture> ScaleTexture(const engine::Texture& source, int targetWidth,
                                              int targetHeight) {
    auto scaled = std::make_shared<engine::Texture>(targetWidth, targetHeight);
    scaled->hasMipmaps = true;
    const std::vector<PixelSample> columns = SamplesAlong(targetWidth, source.Width(), 4);
    const std::vector<PixelSample> rows = SamplesAlong(targetHeight, source.Height(), 4 * source.Width());
    uint8_t* channel = scaled->Pixels();
    for (const PixelSample& row : rows) {
        const uint8_t* below = source.Pixels() + row.first;
        const uint8_t* above = source.Pixels() + row.second;
        for (const PixelSample& column : columns)
            for (size_t i = 0; i < 4; i++) {
                const auto between = [&](const uint8_t* pixels) {
                    const float left = pixels[column.first + i], right = pixels[column.second + i];
                    return left + (right - left) * column.fraction;
                };
                // Blends along both rows, then between them. The 0.5 makes the cast round to the
                // nearest value instead of down.
                const float low = between(below), high = between(above);
                *channel++ = static_cast<uint8_t>(low + (high - low) * row.fraction + 0.5f);
            }
    }
    scaled->MarkDirty();
    return scaled;
}

}  // namespace Utils
