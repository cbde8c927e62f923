#pragma once

#include <string>
#include <string_view>

// The numbers are stored in profiles.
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

// Every text that the player sees, by its key, in the player's language.
namespace Localize {

std::string Get(std::string_view key);
// "{0}" to "{3}" stand for the parameters, in this order.
std::string Get(std::string_view key, std::string_view parameter);
std::string Get(std::string_view key, std::string_view parameter1, std::string_view parameter2);
std::string Get(std::string_view key, std::string_view parameter1, std::string_view parameter2,
                std::string_view parameter3);
std::string Get(std::string_view key, std::string_view parameter1, std::string_view parameter2,
                std::string_view parameter3, std::string_view parameter4);

void SwitchToLanguage(Language language);
Language GetSystemLanguage();  // English when the game doesn't speak the device's language
std::string GetLanguageName(Language language);
// Texts from content/Localization/ on top of the game's own. A missing file changes nothing.
void AddLanguageCSV(std::string_view csvFilename);

}  // namespace Localize
