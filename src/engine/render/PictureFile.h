#pragma once

#include <memory>

#include "engine/core/Files.h"

namespace engine {

class Texture;

// Decodes a PNG or JPEG file from the web. Returns null if the picture is incomplete or larger than
// Limits::pictureSide.
std::shared_ptr<Texture> DecodePicture(const Bytes& file);

}  // namespace engine
