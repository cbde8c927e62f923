#include <gtest/gtest.h>

#include <regex>
#include <set>
#include <sstream>

#include "engine/core/Files.h"
#include "engine/text/Texts.h"

using namespace engine;

namespace {

std::multiset<std::string> Parameters(const std::string& text) {
    std::multiset<std::string> found;
    for (size_t at = text.find('{'); at != std::string::npos; at = text.find('{', at + 1))
        found.insert(text.substr(at, text.find('}', at) + 1 - at));
    return found;
}

std::string FirstWord(const std::string& key) {
    return key.substr(0, key.find('_'));
}

std::vector<Texts::Rows> Tables() {
    std::vector<Texts::Rows> tables;
    for (const std::string& name : ListFiles(ShippedPath("texts"), ".csv"))
        tables.push_back(Texts::ReadCsv(*ReadTextFile(ShippedPath("texts/" + name))));
    return tables;
}

TEST(TextTables, EveryTextStandsInEveryLanguageWithTheSameParameters) {
    ASSERT_EQ(Texts::Languages().size(), 11u);
    for (const Texts::Rows& table : Tables()) {
        for (const std::vector<std::string>& row : table) {
            ASSERT_EQ(row.size(), 12u) << row[0];
            for (size_t i = 1; i < row.size(); i++) {
                EXPECT_NE(row[i], "") << row[0] << " in " << table[0][i];
                EXPECT_EQ(Parameters(row[i]), Parameters(row[1])) << row[0] << " in " << table[0][i];
            }
        }
    }
}

// In code a key is known by its form and its first word. In content, by the name of its field.
TEST(TextTables, EveryKeyThatIsUsedHasItsText) {
    std::set<std::string> firstWords;
    for (const Texts::Rows& table : Tables())
        for (const std::vector<std::string>& row : table) firstWords.insert(FirstWord(row[0]));

    const std::regex inCode(R"re((Get\(|Key\()?"([A-Z][A-Z0-9]*(?:_[A-Z0-9]+)+)")re");
    const std::regex inContent(R"re((Key|LocI[dD]|Loc)": "([A-Z][A-Z0-9]*(?:_[A-Z0-9]+)+)")re");
    int numUses = 0;
    for (const auto& [folder, pattern] : {std::pair("src", &inCode), {"content", &inContent}}) {
        for (const std::string& file : ListFilesRecursive(folder)) {
            std::istringstream lines(*ReadTextFile(JoinPath(folder, file)));
            for (std::string line; std::getline(lines, line);) {
                if (line.find('"') == std::string::npos || line.find('_') == std::string::npos) continue;
                for (std::sregex_iterator use(line.begin(), line.end(), *pattern), end; use != end; ++use) {
                    const std::string key = (*use)[2];
                    if (!(*use)[1].matched && !firstWords.contains(FirstWord(key))) continue;
                    EXPECT_TRUE(Texts::Has(key)) << key << " in " << file;
                    numUses++;
                }
            }
        }
    }
    EXPECT_GT(numUses, 0);
}

}  // namespace
