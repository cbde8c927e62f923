/*
 * Turns a content name into a symbol or a picture whose file is read only when its texture is
 * first requested. Load checks just that the glyph or file exists, and GetTexture does the loading
 * and, for faded names, the recoloring.
 */
#include "engine/ui/Picture.h"

#include <utility>

#include "engine/content/Content.h"
#include "engine/render/Texture.h"
#include "engine/text/Typeface.h"

namespace engine {
namespace {

constexpr std::string_view SymbolsPrefix = "symbols/";
constexpr std::string_view FadedPrefix = "faded/";

std::string_view FileOfPicture(std::string_view name) {
    // "faded/a" is read from the file "a", since the faded version is computed.
    return name.starts_with(FadedPrefix) ? name.substr(FadedPrefix.size()) : name;
}

// Returns a copy of the picture without its colors, in shades between two colors of the panels.
std::shared_ptr<const Texture> Faded(const Texture& source) {
    Color darkest, lightest;
    FindStyleColor("ink", darkest);
    FindStyleColor("faded", lightest);
    auto faded = std::make_shared<Texture>(source.Width(), source.Height());
    faded->hasMipmaps = source.hasMipmaps;
    for (int y = 0; y < source.Height(); y++) {
        for (int x = 0; x < source.Width(); x++) {
            const Color color = source.GetPixel(x, y);
            // To the eye, green is the brightest of the three.
            const float brightness = 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
            // The weights add up to 1, so white gives `lightest`, black `darkest`, and pure red a
            // shade 30% of the way up.
            faded->SetPixel(x, y, LerpUnclamped(darkest, lightest, brightness).WithAlpha(color.a));
        }
    }
    return faded;
}

}  // namespace

std::shared_ptr<const Picture> Picture::Load(std::string_view contentName) {
    auto picture = std::make_shared<Picture>();
    if (contentName.starts_with(SymbolsPrefix)) {
        picture->symbol = contentName.substr(SymbolsPrefix.size());
        // unloadedName stays empty here, so GetTexture returns null without trying to load
        // anything.
        return Typeface::Of(Typeface::Kind::Symbols).GlyphNamed(picture->symbol) ? picture : nullptr;
    }
    picture->unloadedName = contentName;
    return Texture::Exists(FileOfPicture(contentName)) ? picture : nullptr;
}

const Texture* Picture::GetTexture() const {
    if (unloadedName.empty()) return texture.get();
    // Clearing the name first means one attempt only: after a failure, later calls return null
    // without reading the file again.
    const std::string name = std::exchange(unloadedName, {});
    texture = LoadAsset<Texture>(FileOfPicture(name));
    if (texture && name.starts_with(FadedPrefix)) texture = Faded(*texture);
    return texture.get();
}

}  // namespace engine
