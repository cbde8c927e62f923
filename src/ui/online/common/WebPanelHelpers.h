#pragma once

#include <string>

namespace engine {
class Component;
class Label;
}  // namespace engine
namespace ResponseData {
struct User;
}

// Small functions that the panels for levels, campaigns and replays from the web share.

void CopyWithSound(const std::string& text);           // to the clipboard
bool IsPointerOverLetters(const engine::Label& line);  // false over the empty end of the line
bool IsLocalPlayer(const ResponseData::User& owner);   // always false while nobody is signed in
void WarnOfFailedLevelDownload();
