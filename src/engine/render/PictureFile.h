#pragma once

#include <memory>

#include "engine/core/Files.h"

namespace engine {

class Texture;

// Decodes a PNG or JPEG file from the web. Returns null if the picture is incomplete or larger than
// Limits::pictureSide.
std::shared_ptr<Texture> DecodePicture(const Bytes& file);
// The same for a picture that is shown at once, without holding up the frame: an intact PNG is decoded on
// another thread, and the texture is transparent until then.
std::shared_ptr<Texture> DecodePictureLater(const Bytes& file);

}  // namespace engine
