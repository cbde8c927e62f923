#pragma once

#include <memory>

#include "engine/core/Files.h"

namespace engine {

class Texture;

// Decodes a PNG or JPEG file from the web. Returns null if the picture is incomplete or larger than
// Limits::pictureSide.
std::shared_ptr<Texture> DecodePicture(const Bytes& file);
// Like DecodePicture, but doesn't wait for an intact PNG: another thread decodes it, and the texture gets its
// pixels afterwards (see Texture::Await).
std::shared_ptr<Texture> DecodePictureAsync(const Bytes& file);

}  // namespace engine
