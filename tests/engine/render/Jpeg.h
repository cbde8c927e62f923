#pragma once

#include "engine/core/Files.h"

namespace engine {
class Texture;
}

// Writes a JPEG file for tests. The game itself only reads this format.
engine::Bytes JpegOf(const engine::Texture& picture, bool isProgressive = false);
