#pragma once

// The keys that all lists share, as they are in this frame.
namespace MenuKeys {

bool Cancels();
bool Confirms();
// Once when the key goes down, and after a while again and again.
bool ScrollsUp();
bool ScrollsDown();

}  // namespace MenuKeys
