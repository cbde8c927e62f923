#pragma once

#include <string>
#include <string_view>

namespace Common::Extension {

// Returns the text as often as given, joined without gaps.
inline std::string Repeat(std::string_view s, int numRepeats) {
    std::string repeated;
    for (; numRepeats > 0; --numRepeats) repeated += s;
    return repeated;
}

}  // namespace Common::Extension
