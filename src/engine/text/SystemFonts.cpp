#include "engine/text/SystemFonts.h"

#include <fontconfig/fontconfig.h>
#include <hb.h>
#include <unicode/uloc.h>
#include <unicode/uscript.h>

#include <chrono>
#include <future>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/Worker.h"
#include "engine/render/Renderer.h"
#include "engine/text/Texts.h"

namespace engine::SystemFonts {
namespace {

struct Font {
    FontFile file;
    const FcCharSet* characters;
    const FcLangSet* languages;  // those of which it has all characters
};

// Some fonts consist of pixels, or have a format that HarfBuzz doesn't read.
bool IsUsable(FcPattern* font, const FontFile& file) {
    FcBool hasOutlines = FcFalse;
    FcPatternGetBool(font, FC_OUTLINE, 0, &hasOutlines);
    if (!hasOutlines) return false;
    hb_blob_t* const blob = hb_blob_create_from_file(file.path.c_str());
    const bool isReadable = hb_face_count(blob) > 0;
    hb_blob_destroy(blob);
    return isReadable;
}

// Returns the system's fonts, best first, without those that add nothing to the ones before them.
std::vector<Font> List() {
    FcConfig* const settings = FcInitLoadConfigAndFonts();
    FcPattern* const wanted = FcPatternCreate();
    FcPatternAddString(wanted, FC_FAMILY, reinterpret_cast<const FcChar8*>("sans-serif"));
    FcConfigSubstitute(settings, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result = FcResultNoMatch;
    FcFontSet* const sorted = FcFontSort(settings, wanted, FcFalse, nullptr, &result);
    FcCharSet* const knownCharacters = FcCharSetCreate();
    FcLangSet* knownLanguages = FcLangSetCreate();
    std::vector<Font> fonts;
    for (int i = 0; sorted && i < sorted->nfont; i++) {
        FcPattern* const font = sorted->fonts[i];
        FcChar8* path = nullptr;
        FcCharSet* characters = nullptr;
        FcLangSet* languages = nullptr;
        if (FcPatternGetString(font, FC_FILE, 0, &path) != FcResultMatch ||
            FcPatternGetCharSet(font, FC_CHARSET, 0, &characters) != FcResultMatch ||
            FcPatternGetLangSet(font, FC_LANG, 0, &languages) != FcResultMatch ||
            (FcCharSetIsSubset(characters, knownCharacters) && FcLangSetContains(knownLanguages, languages)))
            continue;
        FontFile file{reinterpret_cast<const char*>(path)};
        FcPatternGetInteger(font, FC_INDEX, 0, &file.index);
        if (!IsUsable(font, file)) continue;
        FcCharSetMerge(knownCharacters, characters, nullptr);
        FcLangSet* const together = FcLangSetUnion(knownLanguages, languages);
        FcLangSetDestroy(std::exchange(knownLanguages, together));
        fonts.push_back({std::move(file), FcCharSetCopy(characters), FcLangSetCopy(languages)});
    }
    FcLangSetDestroy(knownLanguages);
    FcCharSetDestroy(knownCharacters);
    if (sorted) FcFontSetDestroy(sorted);
    FcPatternDestroy(wanted);
    FcConfigDestroy(settings);
    return fonts;
}

const std::shared_future<std::vector<Font>>& Fonts() {
    static Worker worker;
    // Never destroyed, because what Fontconfig has given out couldn't be freed any more.
    static const auto& fonts = *new std::shared_future<std::vector<Font>>([] {
        auto awaited = worker.Run(List);
        worker.Add(Texts::MarkAsChanged);  // when the fonts are there
        return awaited;
    }());
    return fonts;
}

// Returns the language that is mostly written with this character's script, such as "ta" for a Tamil letter.
std::string LanguageOf(char32_t character) {
    UErrorCode status = U_ZERO_ERROR;
    const UScriptCode script = uscript_getScript(static_cast<UChar32>(character), &status);
    if (U_FAILURE(status)) return {};  // damaged text can contain characters that don't exist
    char locale[ULOC_FULLNAME_CAPACITY] = {};
    uloc_addLikelySubtags((std::string("und_") + uscript_getShortName(script)).c_str(), locale,
                          sizeof locale - 1, &status);
    return std::string(locale).substr(0, std::string_view(locale).find('_'));
}

// Some fonts have a few letters of a foreign script, which don't join with those of another font. So one that
// has the whole alphabet comes first.
const FontFile* Choose(char32_t character) {
    const std::string language = LanguageOf(character);
    const FontFile* first = nullptr;
    for (const Font& font : Fonts().get()) {
        if (!FcCharSetHasChar(font.characters, character)) continue;
        if (FcLangSetHasLang(font.languages, reinterpret_cast<const FcChar8*>(language.c_str())) !=
            FcLangDifferentLang)
            return &font.file;
        if (!first) first = &font.file;
    }
    return first;
}

}  // namespace

bool AreAwaited() {
    return HasWindow() && Fonts().wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

const FontFile* Find(char32_t character) {
    if (AreAwaited()) return nullptr;
    static std::unordered_map<char32_t, const FontFile*> chosen;
    const auto [known, isNew] = chosen.try_emplace(character);
    if (isNew) known->second = Choose(character);
    return known->second;
}

}  // namespace engine::SystemFonts
