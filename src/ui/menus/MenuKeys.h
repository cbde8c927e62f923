#pragma once

// Whether a key for menus and lists was pressed in this frame.
namespace MenuKeys {

bool Cancels();
bool Confirms();
// True when the key goes down, and repeatedly while it is held.
bool ScrollsUp();
bool ScrollsDown();

}  // namespace MenuKeys
