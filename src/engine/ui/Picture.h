#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace engine {

class Texture;

// What an image shows: a picture of content/, or a symbol of the game's letters ("symbols/close").
struct Picture {
    std::shared_ptr<const Texture> texture;
    std::string symbol;

    static std::shared_ptr<const Picture> Load(std::string_view contentName);
};

}  // namespace engine
