#pragma once

#include "engine/core/Files.h"

namespace engine {
class Texture;
}

// The game only reads this format; what tests feed it with is made here.
engine::Bytes JpegOf(const engine::Texture& picture, bool isProgressive = false);
