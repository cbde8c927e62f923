#pragma once

#include <string>
#include <string_view>

// Profiles store these numbers, so the order must not change.
enum class Language {
    ENGLISH,
    FRENCH,
    SPANISH,
    GERMAN,
    JAPANESE,
    KOREAN,
    CHINESE_SIMPLIFIED,
    ITALIAN,
    TURKISH,
    RUSSIAN,
    PORTUGUESE,
};

// Texts for the player in the chosen language, looked up by key. Game code calls these functions instead of
// engine::Texts::Get, which can't fill in parameters.
namespace Localize {

std::string Get(std::string_view key);
// In the text, "{0}" to "{3}" are replaced by the parameters, in this order.
std::string Get(std::string_view key, std::string_view parameter);
std::string Get(std::string_view key, std::string_view parameter1, std::string_view parameter2);
std::string Get(std::string_view key, std::string_view parameter1, std::string_view parameter2,
                std::string_view parameter3);
std::string Get(std::string_view key, std::string_view parameter1, std::string_view parameter2,
                std::string_view parameter3, std::string_view parameter4);

void SwitchToLanguage(Language language);
Language GetSystemLanguage();  // English when the game has no texts in the device's language
std::string GetLanguageName(Language language);
// Adds or replaces texts from a file in content/Localization/, a folder that this edition doesn't have. A
// missing file changes nothing.
void AddLanguageCSV(std::string_view csvFilename);

}  // namespace Localize
