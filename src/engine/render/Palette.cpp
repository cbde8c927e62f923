#include "engine/render/Palette.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <span>

#include "engine/render/Texture.h"

namespace engine {
namespace {

constexpr size_t MaxPaletteColors = 256;

// A color of the picture, and how many pixels have it.
struct Shade {
    Palette::Rgb rgb;
    double weight;
};

// Shades that are replaced by one color of the palette.
struct ShadeGroup {
    std::span<Shade> shades;
    std::array<double, 3> mean{};
    int widestChannel = 0;
    double error = 0.0;  // the shades' squared distances from the mean, in the widest channel

    explicit ShadeGroup(std::span<Shade> members) : shades(members) {
        for (int channel = 0; channel < 3; channel++) {
            double weight = 0.0, sum = 0.0, squares = 0.0;
            for (const Shade& shade : shades) {
                weight += shade.weight;
                sum += shade.weight * shade.rgb[channel];
            }
            mean[channel] = sum / weight;
            for (const Shade& shade : shades)
                squares += shade.weight * std::pow(shade.rgb[channel] - mean[channel], 2);
            if (shades.size() < 2 || squares <= error) continue;
            error = squares;
            widestChannel = channel;
        }
    }

    // Keeps the shades up to the mean of the widest channel, and returns a group with the others.
    ShadeGroup Split() {
        const auto upper = std::ranges::stable_partition(
            shades, [&](const Shade& shade) { return shade.rgb[widestChannel] <= mean[widestChannel]; });
        *this = ShadeGroup({shades.begin(), upper.begin()});
        return ShadeGroup(upper);
    }
};

}  // namespace

Palette Palette::Of(const Texture& texture) {
    const int count = texture.Width() * texture.Height();
    const auto pixel = [&](int i) {
        const uint8_t* bytes = texture.Pixels() + 4 * i;
        return Rgb{bytes[0], bytes[1], bytes[2]};
    };
    // First the number of pixels with each shade, later the index of its color in the palette.
    std::map<Rgb, int> numbers;
    for (int i = 0; i < count; i++) numbers[pixel(i)]++;
    std::vector<Shade> shades;
    for (const auto& [rgb, number] : numbers) shades.push_back({rgb, static_cast<double>(number)});

    std::vector<ShadeGroup> groups{ShadeGroup(shades)};
    while (groups.size() < MaxPaletteColors) {
        ShadeGroup& worst = *std::ranges::max_element(groups, {}, &ShadeGroup::error);
        if (worst.error == 0.0) break;
        groups.push_back(worst.Split());
    }

    Palette palette;
    for (const ShadeGroup& group : groups) {
        for (const Shade& shade : group.shades) numbers[shade.rgb] = static_cast<int>(palette.colors.size());
        Rgb& color = palette.colors.emplace_back();
        for (int channel = 0; channel < 3; channel++)
            color[channel] = static_cast<uint8_t>(std::lround(group.mean[channel]));
    }
    for (int i = 0; i < count; i++) palette.indices.push_back(static_cast<uint8_t>(numbers[pixel(i)]));
    return palette;
}

}  // namespace engine
