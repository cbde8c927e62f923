/*
 * Turns levels into bytes for a quick verdict and into JSON lines for a readable one. A level is
 * first captured with its workshop data blanked, then handed over as found or expected. Equal
 * bytes end the comparison at once; otherwise the first differing line decides what the failure
 * prints, unless rounding is allowed and explains every difference.
 */
#include "tests/trials/LevelComparison.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <sstream>
#include <string>
#include <vector>

#include "engine/content/Content.h"
#include "engine/core/Json.h"
#include "saves/SandboxLayout.h"

namespace {

std::vector<std::string> Lines(const SandboxLayoutData& level) {
    std::istringstream text(engine::RecordToJson(SandboxLayoutData::StaticType(), &level).ToText(1));
    std::vector<std::string> lines;
    for (std::string line; std::getline(text, line);) lines.push_back(line);
    return lines;
}

// Whether the lines differ at most in rounding errors of their numbers.
bool AreNear(const std::string& one, const std::string& other) {
    // Both texts are walked in step, and where both have a number it is consumed whole, so 0.25
    // matches 0.2500001 despite the unequal lengths, while 1.0 and 1.002 differ.
    const char *a = one.c_str(), *b = other.c_str();
    while (*a && *b) {
        char *afterA = nullptr, *afterB = nullptr;
        const double x = std::strtod(a, &afterA), y = std::strtod(b, &afterB);
        const bool areNumbers = afterA != a && afterB != b;
        if (areNumbers ? std::fabs(x - y) > 0.001 : *a != *b) return false;
        a = areNumbers ? afterA : a + 1;
        b = areNumbers ? afterB : b + 1;
    }
    // Only true if both ended together, so a line that merely begins like the other doesn't match.
    return *a == *b;
}

}  // namespace

std::shared_ptr<SandboxLayoutData> LevelComparison::SerializeLevel() {
    const auto level = std::const_pointer_cast<SandboxLayoutData>(SandboxLayout::SerializeToProxies());
    level->m_Workshop = {};
    return level;
}

void LevelComparison::ExpectEqual(const SandboxLayoutData& found, const SandboxLayoutData& expected,
                                  bool isRounded) {
    if (found.SerializeBinary() == expected.SerializeBinary()) return;
    const std::vector<std::string> a = Lines(found), b = Lines(expected);
    const auto isAlike = [&](const std::string& one, const std::string& other) {
        return isRounded ? AreNear(one, other) : one == other;
    };
    const auto [foundLine, expectedLine] = std::ranges::mismatch(a, b, isAlike);
    // The bytes differed, but each line has a near partner and neither text has lines left over.
    if (isRounded && foundLine == a.end() && expectedLine == b.end()) return;
    std::string text;
    for (const auto& [lines, from] : {std::pair(&a, foundLine), {&b, expectedLine}}) {
        text += lines == &a ? "found:\n" : "expected:\n";
        const auto begin = from - std::min<ptrdiff_t>(from - lines->begin(), 8);
        for (auto line = begin; line != lines->end() && line - begin < 16; ++line) text += *line + "\n";
    }
    ADD_FAILURE() << text;
}
