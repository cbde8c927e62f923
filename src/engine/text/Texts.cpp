/*
 * Holds one table of texts in several languages, filled from CSV files when it is first used.
 * Table::Read only cuts each file into rows and notes their keys; Find splits a row with ReadCsv
 * when its key is first asked for. All files share one list of languages, and Columns translates
 * the order in a file into the order of that list. Merge puts other texts over those from the
 * files, and Get falls back from the current language to English and then to the key. Merging
 * rows, setting the language and MarkAsChanged raise the version number.
 */
#include "engine/text/Texts.h"

#include <SDL_locale.h>
#include <SDL_stdinc.h>

#include <algorithm>
#include <atomic>
#include <deque>
#include <map>
#include <utility>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace engine::Texts {
namespace {

std::atomic<uint32_t> version = 1;

// Cuts the first row off a table. In quotation marks, a line break is part of a text.
std::string_view TakeRow(std::string_view& table) {
    size_t end = 0;
    bool isQuoted = false;
    do {
        const size_t start = end;
        // After the last line break, find returns npos, and the row then reaches to the end of the
        // table.
        end = std::min(table.find('\n', start), table.size() - 1) + 1;
        const std::string_view line = table.substr(start, end - start);
        // A doubled mark flips this twice and so changes nothing. If a text in quotes has one line
        // break, the first pass ends there with the quotes still open, and a second pass adds the
        // next line to the row.
        for (size_t mark = line.find('"'); mark != line.npos; mark = line.find('"', mark + 1))
            isQuoted = !isQuoted;
    } while (isQuoted && end < table.size());
    const std::string_view row = table.substr(0, end);
    table.remove_prefix(end);
    return row;
}

// The places in Table::languages of a file's columns, without that of the keys.
using Columns = std::vector<size_t>;

struct Table {
    // Most texts are never shown, so a row is only split when someone asks for its text.
    struct Entry {
        // Empty as soon as the row has been split.
        std::string_view unread;
        const Columns* columns = nullptr;  // those of `unread`
        std::vector<std::string> texts;    // in the order of `languages`
    };
    struct File {
        std::string text;
        Columns columns;
    };
    std::vector<std::string> languages;
    // A deque, because its elements stay in place when it grows or is moved. The entries hold
    // views into `text` and pointers to `columns`.
    std::deque<File> files;
    std::map<std::string, Entry, std::less<>> entries;
    std::string language = "en";

    size_t Column(std::string_view code) const {
        return std::find(languages.begin(), languages.end(), code) - languages.begin();
    }
    void Read(const std::string& name);
    void Merge(Rows rows);
    // Returns the text in all languages, or null if the key is unknown.
    const std::vector<std::string>* Find(std::string_view key);

  private:
    Columns ColumnsOf(const std::vector<std::string>& firstRow);
    void Put(Entry& entry, std::vector<std::string> row, const Columns& columns) const;
};

Columns Table::ColumnsOf(const std::vector<std::string>& firstRow) {
    Columns columns;
    for (size_t i = 1; i < firstRow.size(); ++i) {
        columns.push_back(Column(firstRow[i]));
        // For an unknown code, Column returned the size of the list, which is the very index that
        // the code gets here. If en and fr are known, a first row of key, en, de gives the columns
        // 0 and 2.
        if (columns.back() == languages.size()) languages.push_back(firstRow[i]);
    }
    return columns;
}

void Table::Put(Entry& entry, std::vector<std::string> row, const Columns& columns) const {
    // The list of languages may have grown since the entry was last filled. Cells beyond the
    // columns of the first row are dropped, and languages for which the row has no cell keep their
    // text.
    entry.texts.resize(languages.size());
    for (size_t i = 1; i < row.size() && i <= columns.size(); ++i)
        entry.texts[columns[i - 1]] = std::move(row[i]);
}

void Table::Read(const std::string& name) {
    File& file = files.emplace_back(ReadTextFile(ContentPath(name)).value_or(""));
    std::string_view rest = file.text;
    if (!rest.empty()) file.columns = ColumnsOf(ReadCsv(TakeRow(rest))[0]);
    // Row 1 holds the languages. A row counts once even if it spans several lines.
    for (int number = 2; !rest.empty(); ++number) {
        const std::string_view row = TakeRow(rest);
        const std::string key(row.substr(0, row.find_first_of(",\r\n")));
        // The first text for a key stays, and a later one is only logged.
        if (!entries.try_emplace(key, Entry{row, &file.columns, {}}).second)
            LogError(name + ": row " + std::to_string(number) + ": the key " + key + " is taken");
    }
}

void Table::Merge(Rows rows) {
    if (rows.empty()) return;
    const Columns columns = ColumnsOf(rows[0]);
    for (size_t i = 1; i < rows.size(); ++i) {
        Find(rows[i][0]);  // splits the row that these texts may replace a part of
        Put(entries[rows[i][0]], rows[i], columns);
    }
    ++version;
}

const std::vector<std::string>* Table::Find(std::string_view key) {
    const auto found = entries.find(key);
    if (found == entries.end()) return nullptr;
    Entry& entry = found->second;
    // The exchange empties `unread`, so a row is split just once and a later call can't overwrite
    // merged texts.
    if (!entry.unread.empty()) Put(entry, ReadCsv(std::exchange(entry.unread, {}))[0], *entry.columns);
    return &entry.texts;
}

Table& TheTable() {
    static Table table = [] {
        Table made;
        for (const std::string& name : ListFiles(ContentPath("texts"), ".csv")) made.Read("texts/" + name);
        if (made.entries.empty()) LogError("There are no texts in " + ContentPath("texts"));
        return made;
    }();
    return table;
}

}  // namespace

std::string Get(std::string_view key) {
    Table& table = TheTable();
    const std::vector<std::string>* const texts = table.Find(key);
    if (!texts) return std::string(key);
    for (const std::string_view code : {std::string_view(table.language), std::string_view("en")}) {
        const size_t column = table.Column(code);
        // The column lies beyond the texts if the language is unknown or was added after this row
        // had been split.
        if (column < texts->size() && !(*texts)[column].empty()) return (*texts)[column];
    }
    return std::string(key);
}

std::vector<std::string> GetInAllLanguages(std::string_view key) {
    const std::vector<std::string>* const found = TheTable().Find(key);
    std::vector<std::string> texts = found ? *found : std::vector<std::string>();
    // This is a copy, so the table keeps its empty texts. The places in the result no longer match
    // those in Languages().
    std::erase(texts, "");
    return texts;
}

// Doesn't split the row, and is also true for a key whose texts are all empty.
bool Has(std::string_view key) {
    return TheTable().entries.contains(key);
}

const std::vector<std::string>& Languages() {
    return TheTable().languages;
}

const std::string& Language() {
    return TheTable().language;
}

// Any code is accepted. For one without texts, Get returns the English ones.
void SetLanguage(std::string_view code) {
    TheTable().language = code;
    ++version;
}

uint32_t Version() {
    return version;
}

void MarkAsChanged() {
    ++version;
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
        // A row begins only when another character follows, so a line break at the end adds no
        // empty row, and an empty text gives no rows.
        if (isNewRow) rows.push_back({""});
        isNewRow = false;
        const size_t start = i;
        while (i < text.size() && isPlain(text[i])) ++i;
        std::string& cell = rows.back().back();
        cell += text.substr(start, i - start);
        // At the end of the text, '\0' matches none of the cases below. Neither does '\r', which
        // is thus left out unless it is in quotes.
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
    // "de" with the country "AT" gives "de-AT"; without a country, the language stands alone.
    if (preferred->country) locale = locale + "-" + preferred->country;
    // The strings belong to the list, so they have to be copied before this.
    SDL_free(preferred);
    return locale;
}

}  // namespace engine::Texts
