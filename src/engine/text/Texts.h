#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Everything the player reads, from the tables of content/texts/: a column of keys, then one for each
// language, with its code on top.
namespace engine::Texts {

// In the current language, in English where that has none, and the key itself when nobody knows it.
std::string Get(std::string_view key);
bool Has(std::string_view key);

const std::vector<std::string>& Languages();
const std::string& Language();  // "en", "zh-CN"
void SetLanguage(std::string_view code);
// Grows with every change: whoever shows texts by their keys compares it with the one it has drawn.
uint32_t Version();

using Rows = std::vector<std::vector<std::string>>;
Rows ReadCsv(std::string_view text);
// Rows like those of the file, titles first: new keys are added, known ones get the new texts.
void Merge(const Rows& rows);

std::string DeviceLocale();  // language and country, "fr-CA"; the country may be missing

}  // namespace engine::Texts
