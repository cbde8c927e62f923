#pragma once

#include <memory>

#include "engine/core/Files.h"

namespace engine {

class Texture;

// A PNG or JPEG from outside. None for bytes that hold no whole picture, or one past Limits::pictureSide.
std::shared_ptr<Texture> DecodePicture(const Bytes& file);

}  // namespace engine
