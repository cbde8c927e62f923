#pragma once

#include <string>

namespace engine {
class Component;
class Label;
}  // namespace engine
namespace ResponseData {
struct User;
}

void CopyWithSound(const std::string& text);           // to the clipboard
bool IsPointerOverLetters(const engine::Label& line);  // not over the room behind them
bool IsLocalPlayer(const ResponseData::User& owner);   // while nobody is signed in, nobody is
void WarnOfFailedLevelDownload();
