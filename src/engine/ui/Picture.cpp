#include "engine/ui/Picture.h"

#include "engine/content/Content.h"
#include "engine/render/Texture.h"
#include "engine/text/Typeface.h"

namespace engine {

std::shared_ptr<const Picture> Picture::Load(std::string_view contentName) {
    constexpr std::string_view Symbols = "symbols/";
    auto picture = std::make_shared<Picture>();
    if (contentName.starts_with(Symbols)) {
        picture->symbol = contentName.substr(Symbols.size());
        return Typeface::Of(Typeface::Kind::Symbols).GlyphNamed(picture->symbol) ? picture : nullptr;
    }
    picture->texture = LoadAsset<Texture>(contentName);
    return picture->texture ? picture : nullptr;
}

}  // namespace engine
