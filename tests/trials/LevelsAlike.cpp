/*
 * Captures a level with its workshop data blanked and checks two such records for identical bytes.
 * JSON text is only made once the bytes differ, to find and print the place.
 */
#include "tests/trials/LevelsAlike.h"

#include <gtest/gtest.h>

#include <algorithm>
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

}  // namespace

std::shared_ptr<SandboxLayoutData> LevelsAlike::Record() {
    const auto level = std::const_pointer_cast<SandboxLayoutData>(SandboxLayout::SerializeToProxies());
    level->m_Workshop = {};
    return level;
}

void LevelsAlike::Expect(const SandboxLayoutData& found, const SandboxLayoutData& expected) {
    if (found.SerializeBinary() == expected.SerializeBinary()) return;
    const std::vector<std::string> a = Lines(found), b = Lines(expected);
    // If one text is the beginning of the other, its iterator is at the end, and its last eight
    // lines or fewer are shown. Should both texts agree although the bytes don't, that holds for
    // both, and the test still fails.
    const auto [here, there] = std::ranges::mismatch(a, b);
    std::string text;
    for (const auto& [lines, from] : {std::pair(&a, here), {&b, there}}) {
        text += lines == &a ? "found:\n" : "expected:\n";
        const auto begin = from - std::min<ptrdiff_t>(from - lines->begin(), 8);
        for (auto line = begin; line != lines->end() && line - begin < 16; ++line) text += *line + "\n";
    }
    // This doesn't throw or return from the caller by itself, so the test goes on after a
    // mismatch.
    ADD_FAILURE() << text;
}
