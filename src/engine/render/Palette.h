#pragma once

#include <array>
#include <cstdint>
#include <vector>

namespace engine {

class Texture;

// A picture with at most 256 opaque colors. Pictures without soft gradients lose little in this form.
struct Palette {
    using Rgb = std::array<uint8_t, 3>;

    std::vector<Rgb> colors;
    std::vector<uint8_t> indices;  // index of the color of each pixel, in the order of Texture::Pixels()

    static Palette Of(const Texture& texture);
};

}  // namespace engine
