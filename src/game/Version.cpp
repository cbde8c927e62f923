#include "game/Version.h"

#include <charconv>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace {

// 0 when anything but white space stands beside the digits.
int WholeNumber(std::string_view text) {
    constexpr const char* Space = " \t\r\v\f";
    const size_t begin = text.find_first_not_of(Space);
    if (begin == std::string_view::npos) return 0;
    text = text.substr(begin, text.find_last_not_of(Space) - begin + 1);
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? number : 0;
}

}  // namespace

void Version::Init() {
    m_DisplayName = std::string("v") + APPLICATION_VERSION;
    m_BuildNumber = 0;
    const auto text = engine::ReadTextFile(engine::ShippedPath(VERSION_FILENAME));
    if (!text) return engine::LogWarning("Caught Exception 'no such file' trying to read version.txt");
    const std::string line = text->substr(0, text->find('\n'));
    m_BuildNumber = WholeNumber(line);
    m_DisplayName += " (Build " + line + ")";
}
