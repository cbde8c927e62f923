#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// All texts for the player, from the tables in content/texts/. Each table has a column of keys and one for
// each language, with the language's code in the first row.
namespace engine::Texts {

// Returns the text in the current language, in English if that is missing, or the key itself if it is
// unknown.
std::string Get(std::string_view key);
std::vector<std::string> GetInAllLanguages(std::string_view key);  // leaves out missing texts
bool Has(std::string_view key);

const std::vector<std::string>& Languages();
const std::string& Language();  // such as "en" or "zh-CN"
void SetLanguage(std::string_view code);
// Changes with the language, with each Merge() and with each MarkAsChanged(), which any thread may call.
// Whoever shows texts compares this number to find out whether they have to be updated.
uint32_t Version();
void MarkAsChanged();

using Rows = std::vector<std::vector<std::string>>;
Rows ReadCsv(std::string_view text);
// Adds or replaces texts. The rows are like those of a file in content/texts/, with the language codes first.
void Merge(const Rows& rows);

std::string DeviceLocale();  // language and country, such as "fr-CA"; the country may be missing

}  // namespace engine::Texts
