#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace engine {

class Texture;

// What an image shows: a picture of content/, or a symbol of the game's letters ("symbols/close"). With
// "faded/" before its name, a picture is shown without its colors, as something not yet earned.
struct Picture {
    mutable std::shared_ptr<const Texture> texture;
    std::string symbol;
    // Panels name many pictures that most players never open, so each is drawn when it is first shown.
    mutable std::string waitingName = {};

    const Texture* GetTexture() const;  // none for a symbol, and for a file that can't be read

    static std::shared_ptr<const Picture> Load(std::string_view contentName);
};

}  // namespace engine
