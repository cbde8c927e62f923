#pragma once

namespace engine {

// Lets go of one mesh or picture that nobody shows any more, or of what it was made from. False when there is
// none. One a frame, because their memory is large.
bool ForgetUnusedAsset();

}  // namespace engine
