#pragma once

namespace engine {

// Frees one mesh, texture or recipe that nobody uses any more. Returns false if there is none. Only one is
// freed in each call, because large memory takes time.
bool FreeUnusedAsset();

}  // namespace engine
