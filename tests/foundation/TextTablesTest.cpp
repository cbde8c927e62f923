#include <gtest/gtest.h>

#include <algorithm>
#include <clocale>
#include <cstdlib>
#include <cwctype>
#include <regex>
#include <set>
#include <sstream>

#include "engine/core/Files.h"
#include "engine/text/Texts.h"

using namespace engine;

namespace {

// Returns all placeholders of a text: parameters ({0}), the player's keys ($undo) and tags (<b>).
std::multiset<std::string> Placeholders(const std::string& text) {
    static const std::regex placeholder(R"re(\{[^}]*\}|\$[a-z_]+|<[^>]*>)re");
    return {std::sregex_token_iterator(text.begin(), text.end(), placeholder), {}};
}

std::string FirstWord(const std::string& key) {
    return key.substr(0, key.find('_'));
}

std::vector<Texts::Rows> Tables() {
    std::vector<Texts::Rows> tables;
    for (const std::string& name : ListFiles(ContentPath("texts"), ".csv"))
        tables.push_back(Texts::ReadCsv(*ReadTextFile(ContentPath("texts/" + name))));
    return tables;
}

TEST(TextTables, EveryTextStandsInEveryLanguageWithTheSamePlaceholders) {
    ASSERT_EQ(Texts::Languages().size(), 11u);
    for (const Texts::Rows& table : Tables()) {
        for (const std::vector<std::string>& row : table) {
            ASSERT_EQ(row.size(), 12u) << row[0];
            for (size_t i = 1; i < row.size(); i++) {
                EXPECT_NE(row[i], "") << row[0] << " in " << table[0][i];
                EXPECT_EQ(Placeholders(row[i]), Placeholders(row[1])) << row[0] << " in " << table[0][i];
            }
        }
    }
}

// A text equal to the English one was probably forgotten. Exempt are names and single words, which can be the
// same in languages with Latin letters.
TEST(TextTables, NoTextIsLeftInEnglish) {
    const std::set<std::string> sameByRight{"TOOLTIP_TWITTER", "TOOLTIP_FACEBOOK", "TOOLTIP_REDDIT",
                                            "VEHICLE_MONSTER_TRUCK"};
    const std::set<std::string> withLettersOfTheirOwn{"ja", "ko", "zh-CN", "ru"};
    const std::regex aWord("[a-z]{2}"), twoWords("[A-Za-z]{2} [A-Za-z]{2}");
    for (const Texts::Rows& table : Tables()) {
        for (const std::vector<std::string>& row : table) {
            if (FirstWord(row[0]) == "KEY" || FirstWord(row[0]) == "LANG" || sameByRight.contains(row[0]))
                continue;
            for (size_t i = 2; i < row.size(); i++) {
                const bool hasItsOwn = withLettersOfTheirOwn.contains(table[0][i]);
                if (!std::regex_search(row[1], hasItsOwn ? aWord : twoWords)) continue;
                EXPECT_NE(row[i], row[1]) << row[0] << " in " << table[0][i];
            }
        }
    }
}

// Returns the languages whose texts already follow the rules for marks ("marks") or for marks and words
// ("all"). terms/languages.csv lists the rules of each language, and in its last column how far its texts
// are.
Texts::Rows SettledLanguages(const std::set<std::string>& as) {
    Texts::Rows languages = Texts::ReadCsv(*ReadTextFile(ContentPath("texts/terms/languages.csv")));
    std::erase_if(languages, [&as](const auto& language) { return !as.contains(language.back()); });
    return languages;
}

// Converts UTF-8 to wide characters, so that each letter is one element.
std::wstring Letters(const std::string& text) {
    std::setlocale(LC_CTYPE, "C.UTF-8");
    std::wstring letters(text.size(), L' ');
    letters.resize(std::mbstowcs(letters.data(), text.c_str(), text.size()));
    return letters;
}

// Returns a pattern that finds wrong quotation marks, apostrophes used as quotes, dots instead of an
// ellipsis, and missing no-break spaces.
std::wregex WrongMarks(const std::string& language, const std::wstring& ownQuotes) {
    std::wstring otherQuotes = L"\"“”„‟«»‹›「」『』‘’‚`´";
    std::erase_if(otherQuotes,
                  [&ownQuotes](wchar_t quote) { return ownQuotes.find(quote) != std::wstring::npos; });
    std::wstring wrong = L"[" + otherQuotes + L"]|(^|[\\s(])'|\\.\\.";
    if (language == "fr") wrong += L"|[^\u00A0!?][;!?]|[^\u00A0]»|[^\u00A0]:(?![/\\w])|«[^\u00A0]";
    if (language == "fr" || language == "es" || language == "de") wrong += L"|[^\u00A0]%";
    return std::wregex(wrong);
}

TEST(TextTables, ALanguageHasOneKindOfMarks) {
    for (const std::vector<std::string>& language : SettledLanguages({"marks", "all"})) {
        // the opening and the closing quote, with a space in between
        const std::wstring quotes = Letters(language[2]);
        const std::wregex wrongMarks = WrongMarks(language[0], quotes);
        for (const Texts::Rows& table : Tables()) {
            const size_t column = std::find(table[0].begin(), table[0].end(), language[0]) - table[0].begin();
            for (const std::vector<std::string>& row : table) {
                // This one English text is meant to have three dots.
                if (FirstWord(row[0]) == "KEY" || row[column] == "Saving {0}...") continue;
                const std::wstring text = Letters(row[column]);
                EXPECT_FALSE(std::regex_search(text, wrongMarks)) << row[0] << ": " << row[column];
                EXPECT_EQ(std::count(text.begin(), text.end(), quotes.front()),
                          std::count(text.begin(), text.end(), quotes.back()))
                    << row[0] << ": " << row[column];
            }
        }
    }
}

std::wstring SmallLetters(const std::string& text) {
    std::wstring letters = Letters(text);
    std::transform(letters.begin(), letters.end(), letters.begin(), std::towlower);
    return letters;
}

// Removes the key at the end of a tooltip, as in "Rope ({0})".
std::wstring WithoutKey(const std::string& text) {
    return SmallLetters(text.substr(0, text.find(" ({0})")));
}

std::vector<std::wstring> Split(std::wstring text) {
    std::vector<std::wstring> parts;
    for (size_t end; (end = text.find(L" / ")) != std::wstring::npos; text.erase(0, end + 3))
        parts.push_back(text.substr(0, end));
    if (!text.empty()) parts.push_back(text);
    return parts;
}

// A cell of terms/words.csv: "a name / another form ≠ a wrong word / another", in small letters.
struct Term {
    std::string cell;
    std::vector<std::wstring> names, wrongWords;

    explicit Term(const std::string& cell) : cell(cell) {
        const std::wstring text = SmallLetters(cell);
        const size_t end = std::min(text.find(L" ≠ "), text.size());
        names = Split(text.substr(0, end));
        wrongWords = Split(text.substr(std::min(end + 3, text.size())));
    }
    bool Has(const std::wstring& label) const {
        return std::find(names.begin(), names.end(), label) != names.end();
    }
};

// Returns whether a word of the text starts like this. Japanese and Chinese have no spaces, so there any
// place counts.
bool HasWord(const std::wstring& text, const std::wstring& beginning) {
    const bool hasSpaces = beginning[0] < L'\u3000';
    for (size_t at = text.find(beginning); at != std::wstring::npos; at = text.find(beginning, at + 1))
        if (at == 0 || !hasSpaces || !std::iswalpha(text[at - 1])) return true;
    return false;
}

TEST(TextTables, ALanguageHasOneWordForOneThing) {
    const Texts::Rows words = Texts::ReadCsv(*ReadTextFile(ContentPath("texts/terms/words.csv")));
    for (const std::vector<std::string>& language : SettledLanguages({"all"})) {
        const size_t column = std::find(words[0].begin(), words[0].end(), language[0]) - words[0].begin();
        std::vector<std::pair<Term, Term>> terms;  // in English, and in the language that is checked
        for (size_t i = 1; i < words.size(); i++) terms.emplace_back(words[i][1], words[i][column]);
        for (const Texts::Rows& table : Tables()) {
            for (const std::vector<std::string>& row : table) {
                const std::wstring english = WithoutKey(row[1]), text = WithoutKey(row[column]);
                for (const auto& [inEnglish, term] : terms) {
                    EXPECT_TRUE(!inEnglish.Has(english) || term.Has(text))
                        << row[0] << " should be: " << term.cell;
                    for (const std::wstring& word : term.wrongWords)
                        EXPECT_FALSE(HasWord(text, word)) << row[0] << " should use: " << term.cell;
                }
            }
        }
    }
}

// Finds keys in the code by their form and their first word, and in the content by the name of their field.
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
