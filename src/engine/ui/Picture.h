#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace engine {

class Texture;

// What an Image shows: a picture file below content/, or a symbol of the symbol font, such as
// "symbols/close". With "faded/" before its name, a picture is shown without its colors, for something that
// the player hasn't earned yet.
struct Picture {
    mutable std::shared_ptr<const Texture> texture;
    std::string symbol;
    // The file to load when the picture is first shown. Panels contain many pictures that most players never
    // see.
    mutable std::string unloadedName = {};

    const Texture* GetTexture() const;  // null for a symbol, or if the file can't be read

    static std::shared_ptr<const Picture> Load(std::string_view contentName);
};

}  // namespace engine
