#include "engine/text/Texts.h"

#include <SDL_locale.h>
#include <SDL_stdinc.h>

#include <algorithm>
#include <map>
#include <utility>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace engine::Texts {
namespace {

struct Table {
    std::vector<std::string> languages;
    // By key; the texts are in the order of `languages`.
    std::map<std::string, std::vector<std::string>, std::less<>> texts;
    std::string language = "en";
    uint32_t version = 1;

    size_t Column(std::string_view code) const {
        return std::find(languages.begin(), languages.end(), code) - languages.begin();
    }
    void Merge(Rows rows);
    void Read(const std::string& file);
};

void Table::Read(const std::string& file) {
    Rows rows = ReadCsv(ReadTextFile(ShippedPath(file)).value_or(""));
    for (size_t i = 1; i < rows.size(); ++i) {
        if (!texts.try_emplace(rows[i][0]).second)
            LogError(file + ": row " + std::to_string(i + 1) + ": the key " + rows[i][0] + " is taken");
    }
    Merge(std::move(rows));
}

void Table::Merge(Rows rows) {
    if (rows.empty()) return;
    std::vector<size_t> columns;
    for (size_t i = 1; i < rows[0].size(); ++i) {
        columns.push_back(Column(rows[0][i]));
        if (columns.back() == languages.size()) languages.push_back(rows[0][i]);
    }
    for (size_t i = 1; i < rows.size(); ++i) {
        std::vector<std::string>& row = rows[i];
        std::vector<std::string>& known = texts[row[0]];
        known.resize(languages.size());
        for (size_t k = 1; k < row.size() && k <= columns.size(); ++k)
            known[columns[k - 1]] = std::move(row[k]);
    }
    ++version;
}

Table& TheTable() {
    static Table table = [] {
        Table made;
        for (const std::string& name : ListFiles(ShippedPath("texts"), ".csv")) made.Read("texts/" + name);
        if (made.texts.empty()) LogError("There are no texts in " + ShippedPath("texts"));
        return made;
    }();
    return table;
}

}  // namespace

std::string Get(std::string_view key) {
    const Table& table = TheTable();
    const auto found = table.texts.find(key);
    if (found == table.texts.end()) return std::string(key);
    for (const std::string_view code : {std::string_view(table.language), std::string_view("en")}) {
        const size_t column = table.Column(code);
        if (column < found->second.size() && !found->second[column].empty()) return found->second[column];
    }
    return std::string(key);
}

bool Has(std::string_view key) {
    return TheTable().texts.contains(key);
}

const std::vector<std::string>& Languages() {
    return TheTable().languages;
}

const std::string& Language() {
    return TheTable().language;
}

void SetLanguage(std::string_view code) {
    TheTable().language = code;
    ++TheTable().version;
}

uint32_t Version() {
    return TheTable().version;
}

void Merge(const Rows& rows) {
    TheTable().Merge(rows);
}

Rows ReadCsv(std::string_view text) {
    Rows rows;
    bool isQuoted = false, isNewRow = true;
    const auto isPlain = [&](char c) {
        return c != '"' && (isQuoted || (c != ',' && c != '\n' && c != '\r'));
    };
    for (size_t i = 0; i < text.size(); ++i) {
        if (isNewRow) rows.push_back({""});
        isNewRow = false;
        const size_t start = i;
        while (i < text.size() && isPlain(text[i])) ++i;
        std::string& cell = rows.back().back();
        cell += text.substr(start, i - start);
        const char c = i < text.size() ? text[i] : '\0';
        if (c == '"') {
            // Inside of quotes, "" stands for one quotation mark.
            if (isQuoted && text.substr(i + 1, 1) == "\"")
                cell += text[++i];
            else
                isQuoted = !isQuoted;
        } else if (c == ',') {
            rows.back().emplace_back();
        } else if (c == '\n') {
            isNewRow = true;
        }
    }
    return rows;
}

std::string DeviceLocale() {
    SDL_Locale* preferred = SDL_GetPreferredLocales();
    if (!preferred) return "en";
    std::string locale = preferred->language ? preferred->language : "en";
    if (preferred->country) locale = locale + "-" + preferred->country;
    SDL_free(preferred);
    return locale;
}

}  // namespace engine::Texts
