/*
 * Looks up the player's texts by key in engine::Texts and fills in their numbered placeholders.
 * One table ties each Language number to a locale code and to the key of its name; switching the
 * language, detecting the device's language and naming a language all go through it. Rows from a
 * CSV file are handed to engine::Texts as well.
 */
#include "foundation/Localize.h"

#include <iterator>
#include <utility>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/text/Texts.h"
#include "foundation/utils/Utils.h"

namespace {

struct LanguageEntry {
    const char* code;
    const char* nameKey;
};

// Indexed by Language.
constexpr LanguageEntry Languages[] = {
    {"en", "LANG_ENGLISH"},
    {"fr", "LANG_FRENCH"},
    {"es", "LANG_SPANISH"},
    {"de", "LANG_GERMAN"},
    {"ja", "LANG_JAPANESE"},
    {"ko", "LANG_KOREAN"},
    {"zh-CN", "LANG_CHINESE_SIMPLIFIED"},
    {"it", "LANG_ITALIAN"},
    {"tr", "LANG_TURKISH"},
    {"ru", "LANG_RUSSIAN"},
    {"pt", "LANG_PORTUGUESE"},
};

// Returns null for a number outside the table. A negative one is covered too, because the cast to
// size_t makes it huge.
const LanguageEntry* FindLanguage(Language language) {
    const auto index = static_cast<size_t>(language);
    return index < std::size(Languages) ? &Languages[index] : nullptr;
}

}  // namespace

namespace Localize {

std::string Get(std::string_view key) {
    return engine::Texts::Get(key);
}
std::string Get(std::string_view key, std::string_view parameter) {
    return Utils::ReplaceAll(Get(key), "{0}", parameter);
}
// Fills "{0}" first through the shorter overload, then "{1}" in the result. The longer overloads
// continue this chain.
std::string Get(std::string_view key, std::string_view parameter1, std::string_view parameter2) {
    return Utils::ReplaceAll(Get(key, parameter1), "{1}", parameter2);
}

std::string Get(std::string_view key, std::string_view parameter1, std::string_view parameter2,
                std::string_view parameter3) {
    return Utils::ReplaceAll(Get(key, parameter1, parameter2), "{2}", parameter3);
}

std::string Get(std::string_view key, std::string_view parameter1, std::string_view parameter2,
                std::string_view parameter3, std::string_view parameter4) {
    return Utils::ReplaceAll(Get(key, parameter1, parameter2, parameter3), "{3}", parameter4);
}

void SwitchToLanguage(Language language) {
    if (const LanguageEntry* entry = FindLanguage(language))
        engine::Texts::SetLanguage(entry->code);
    else
        engine::LogWarning("Tried to switch to unsupported language " +
                           std::to_string(static_cast<int>(language)));
}

Language GetSystemLanguage() {
    const std::string locale = engine::Texts::DeviceLocale();
    // The language "zh" alone doesn't tell which script is used. Singapore writes simplified Chinese, like
    // the mainland.
    if (locale == "zh-CN" || locale == "zh-SG") return Language::CHINESE_SIMPLIFIED;
    // Compares only the part before the hyphen, so "de-AT" becomes "de" and gives index 3, GERMAN.
    // A locale without a hyphen is compared whole. "zh-TW" becomes "zh", which equals no code in
    // the table, and ends up as English.
    for (size_t i = 0; i < std::size(Languages); ++i)
        if (locale.substr(0, locale.find('-')) == Languages[i].code) return static_cast<Language>(i);
    return Language::ENGLISH;
}

std::string GetLanguageName(Language language) {
    const LanguageEntry* entry = FindLanguage(language);
    return entry ? Get(entry->nameKey) : "#ERROR";
}

// The first column of the file holds the keys, the fourth the texts.
void AddLanguageCSV(std::string_view csvFilename) {
    const auto text =
        engine::ReadTextFile(engine::ContentPath(engine::JoinPath("Localization", csvFilename)));
    if (!text) return;
    engine::Texts::Rows rows;
    for (std::vector<std::string>& row : engine::Texts::ReadCsv(*text)) {
        // The fourth column is read below, so shorter rows, such as blank lines, must be skipped.
        if (row.size() < 4) continue;
        // Cuts line breaks off the end of the text. If nothing else is in it, find_last_not_of
        // returns npos, and npos + 1 wraps to 0, which erases the whole text.
        row[3].erase(row[3].find_last_not_of("\r\n") + 1);
        rows.push_back({std::move(row[0]), std::move(row[3])});
    }
    engine::Texts::Merge(rows);
}

}  // namespace Localize
