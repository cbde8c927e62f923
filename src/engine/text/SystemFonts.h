#pragma once

#include <string>

namespace engine {

struct FontFile {
    std::string path;
    int index = 0;
};

// The fonts that are installed on this system, for names in scripts that the game's own fonts lack. Another
// thread looks for them when the first such name is shown. When it has found them, Texts::Version() changes.
namespace SystemFonts {
const FontFile* Find(char32_t character);  // null if no font has it, or if the fonts aren't known yet
bool AreAwaited();                         // always false without a window, where no later picture follows
}  // namespace SystemFonts

}  // namespace engine
