#include "engine/ui/Picture.h"

#include "engine/content/Content.h"
#include "engine/render/Texture.h"

namespace engine {

std::shared_ptr<const Picture> Picture::Load(std::string_view contentName) {
    constexpr std::string_view Symbols = "symbols/";
    auto picture = std::make_shared<Picture>();
    if (contentName.starts_with(Symbols))
        picture->symbol = contentName.substr(Symbols.size());
    else if (!(picture->texture = LoadAsset<Texture>(contentName)))
        return nullptr;
    return picture;
}

}  // namespace engine
