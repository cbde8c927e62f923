#pragma once

#include <array>
#include <cstdint>
#include <vector>

namespace engine {

class Texture;

// A picture told in at most 256 opaque colours. Flat-shaded pictures lose little by it.
struct Palette {
    using Rgb = std::array<uint8_t, 3>;

    std::vector<Rgb> colors;
    std::vector<uint8_t> indices;  // one for each pixel, in the texture's order

    static Palette Of(const Texture& texture);
};

}  // namespace engine
