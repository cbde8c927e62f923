#include "engine/text/Typeface.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include <hb.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <array>
#include <cstring>
#include <memory>
#include <tuple>
#include <vector>

#include "engine/core/EnumMemberCount.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/render/Texture.h"
#include "engine/text/SystemFonts.h"
#include "engine/text/Texts.h"

namespace engine {
namespace {

// The largest font size, in half pixels. Larger glyphs wouldn't fit on a page of the atlas.
constexpr int MaxHalfPixels = 1600;

constexpr size_t KindCount = EnumMemberCount<Typeface::Kind>;

// Where fonts usually are. The system's settings for fonts say this, too, but reading them takes as long as a
// fifth of the game's start.
constexpr char FontFolders[] = R"(<fontconfig>
<dir>/usr/share/fonts</dir><dir>/usr/local/share/fonts</dir><dir prefix="xdg">fonts</dir><dir>~/.fonts</dir>
<cachedir>/var/cache/fontconfig</cachedir><cachedir prefix="xdg">fontconfig</cachedir>
</fontconfig>)";

bool IsOfFamily(FcPattern* font, const char* family) {
    FcChar8* name = nullptr;  // a font can have a name in each language
    for (int i = 0; FcPatternGetString(font, FC_FAMILY, i, &name) == FcResultMatch; i++)
        if (std::strcmp(reinterpret_cast<const char*>(name), family) == 0) return true;
    return false;
}

// Searches the fonts of `settings`. If these are null, they are the system's, which name a substitute for a
// font that is missing.
FontFile FindFontFile(FcConfig* settings, const char* family, int weight) {
    FcPattern* wanted = FcPatternCreate();
    FcPatternAddString(wanted, FC_FAMILY, reinterpret_cast<const FcChar8*>(family));
    FcPatternAddInteger(wanted, FC_WEIGHT, weight);
    if (!settings) FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result = FcResultNoMatch;
    FcPattern* found = FcFontMatch(settings, wanted, &result);
    FcPatternDestroy(wanted);
    FontFile file;
    if (!found) return file;
    FcChar8* path = nullptr;
    if ((!settings || IsOfFamily(found, family)) &&
        FcPatternGetString(found, FC_FILE, 0, &path) == FcResultMatch)
        file.path = reinterpret_cast<const char*>(path);
    FcPatternGetInteger(found, FC_INDEX, 0, &file.index);
    FcPatternDestroy(found);
    return file;
}

// The font files by Typeface::Kind. All are searched at once, because Fontconfig keeps a lot of memory until
// it is closed.
const std::array<FontFile, KindCount>& FontFiles() {
    static const std::array<FontFile, KindCount> files = [] {
        FcConfig* const fonts = FcConfigCreate();
        FcConfigParseAndLoadFromMemory(fonts, reinterpret_cast<const FcChar8*>(FontFolders), FcFalse);
        FcConfigBuildFonts(fonts);
        const auto find = [&](const char* family, int weight) {
            const FontFile file = FindFontFile(fonts, family, weight);
            return file.path.empty() ? FindFontFile(nullptr, family, weight) : file;
        };
        const FontFile japanese = find("MotoyaLMaru", FC_WEIGHT_REGULAR);
        const FontFile asian = find("WenQuanYi Micro Hei", FC_WEIGHT_REGULAR);
        std::array<FontFile, KindCount> found{find("Comfortaa", FC_WEIGHT_REGULAR),
                                              find("Comfortaa", FC_WEIGHT_BOLD),
                                              find("Manrope", FC_WEIGHT_REGULAR),
                                              find("Manrope", FC_WEIGHT_DEMIBOLD),
                                              japanese,
                                              japanese,
                                              asian,
                                              asian,
                                              find("Material Design Icons", FC_WEIGHT_REGULAR),
                                              find("Symbola", FC_WEIGHT_REGULAR)};
        FcConfigDestroy(fonts);
        FcFini();
        return found;
    }();
    return files;
}

FT_Library FreeType() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

// Packs the images of glyphs into textures ("pages"), row by row.
class Atlas {
  public:
    struct Slot {
        Texture* page;
        int x;
        int y;
    };

    Slot Allocate(int width, int height) {
        if (m_X + width + 1 > PageSize) {
            m_X = 1;
            m_Y += m_RowHeight + 1;
            m_RowHeight = 0;
        }
        if (m_Pages.empty() || m_Y + height + 1 > PageSize) {
            m_Pages.push_back(std::make_unique<Texture>(PageSize, PageSize));
            m_Pages.back()->isAlphaOnly = true;
            m_X = m_Y = 1;
            m_RowHeight = 0;
        }
        const Slot slot{m_Pages.back().get(), m_X, m_Y};
        m_X += width + 1;
        m_RowHeight = std::max(m_RowHeight, height);
        return slot;
    }

    static constexpr int PageSize = 1024;

  private:
    std::vector<std::unique_ptr<Texture>> m_Pages;
    int m_X = 0;
    int m_Y = 0;
    int m_RowHeight = 0;
};

Atlas& TheAtlas() {
    static Atlas& atlas = *new Atlas();  // never destroyed, because the OpenGL context is destroyed earlier
    return atlas;
}

}  // namespace

// The Asian fonts have no bold version, so their outlines are thickened.
Typeface& Typeface::Of(Kind kind) {
    static Typeface* faces[KindCount] = {};
    Typeface*& face = faces[static_cast<int>(kind)];
    if (!face)
        face = new Typeface(FontFiles()[static_cast<size_t>(kind)],
                            kind == Kind::JapaneseBold || kind == Kind::AsianBold);
    return *face;
}

Typeface& Typeface::For(char32_t character, bool isBold) {
    // In the game's own font, Cyrillic letters look like handwriting: т resembles m, and д resembles g. So
    // another font is preferred for them.
    const auto withWeight = [&](Kind regular) {
        return static_cast<Kind>(static_cast<int>(regular) + isBold);
    };
    const Kind cyrillic = withWeight(Kind::Cyrillic);
    if (character >= U'\u0400' && character <= U'\u04FF' && Of(cyrillic).Has(character)) return Of(cyrillic);
    const Kind own = withWeight(Kind::Regular), asian = withWeight(Kind::Asian);
    // Japanese and Chinese draw many characters differently, so the font for the current language comes
    // first.
    const Kind native = Texts::Language() == "ja" ? withWeight(Kind::Japanese) : asian;
    for (const Kind kind : {own, native, asian, Kind::Symbols, Kind::Emoji})
        if (Of(kind).Has(character)) return Of(kind);
    const FontFile* const file = SystemFonts::Find(character);
    if (!file) return Of(own);
    // One for each script, because HarfBuzz can't shape two of them together.
    const hb_script_t script = hb_unicode_script(hb_unicode_funcs_get_default(), character);
    static auto& faces = *new std::map<std::tuple<const FontFile*, hb_script_t, bool>, Typeface*>();
    Typeface*& face = faces[{file, script, isBold}];
    if (!face) face = new Typeface(*file, isBold);
    return *face;
}

Typeface::Typeface(const FontFile& file, bool isThickened) : m_IsThickened(isThickened) {
    if (FT_New_Face(FreeType(), file.path.c_str(), file.index, &m_Face) != 0) {
        m_Face = nullptr;
        LogError("A font is missing: " + file.path);
    }
    hb_blob_t* blob = hb_blob_create_from_file(file.path.c_str());
    hb_face_t* face = hb_face_create(blob, static_cast<unsigned>(file.index));
    m_Shaper = hb_font_create(face);
    m_UnitsPerSize = static_cast<float>(hb_face_get_upem(face));
    hb_face_destroy(face);
    hb_blob_destroy(blob);
}

bool Typeface::Has(char32_t character) const {
    return m_Face && FT_Get_Char_Index(m_Face, character) != 0;
}

uint32_t Typeface::GlyphNamed(const std::string& name) {
    // FreeType would compare the names of all glyphs each time.
    if (m_Face && FT_HAS_GLYPH_NAMES(m_Face) && m_GlyphsByName.empty()) {
        char buffer[64];
        m_GlyphsByName.reserve(static_cast<size_t>(m_Face->num_glyphs));
        for (FT_UInt glyph = 0; glyph < static_cast<FT_UInt>(m_Face->num_glyphs); glyph++)
            if (FT_Get_Glyph_Name(m_Face, glyph, buffer, sizeof buffer) == 0)
                m_GlyphsByName.emplace(buffer, glyph);
    }
    const auto found = m_GlyphsByName.find(name);
    return found == m_GlyphsByName.end() ? 0 : found->second;
}

const Typeface::GlyphImage& Typeface::ImageOf(uint32_t glyph, float size, int shift) {
    const int halfPixels = Clamp(RoundToInt(size * 2.0f), 2, MaxHalfPixels);
    const uint64_t key = (static_cast<uint64_t>(glyph) << 32) | static_cast<uint64_t>(halfPixels * 4 + shift);
    const auto known = m_Images.find(key);
    return known != m_Images.end() ? known->second : m_Images[key] = Draw(glyph, halfPixels, shift);
}

Typeface::GlyphImage Typeface::Draw(uint32_t glyph, int halfPixels, int shift) {
    if (!m_Face) return {};
    // FreeType measures in 64ths of a pixel.
    FT_Set_Char_Size(m_Face, 0, halfPixels * 32, 0, 0);
    if (FT_Load_Glyph(m_Face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return {};
    // 1/48 of the font size.
    const FT_Pos extraThickness = m_IsThickened ? static_cast<FT_Pos>(halfPixels * 2 / 3) : 0;
    if (m_IsThickened) FT_Outline_Embolden(&m_Face->glyph->outline, extraThickness);
    FT_Outline_Translate(&m_Face->glyph->outline, shift * 16 - extraThickness / 2, -extraThickness / 2);
    if (FT_Render_Glyph(m_Face->glyph, FT_RENDER_MODE_NORMAL) != 0) return {};
    const FT_Bitmap& bitmap = m_Face->glyph->bitmap;
    const int width = static_cast<int>(bitmap.width);
    const int height = static_cast<int>(bitmap.rows);
    if (width == 0 || height == 0 || width > Atlas::PageSize - 2 || height > Atlas::PageSize - 2) return {};

    const Atlas::Slot slot = TheAtlas().Allocate(width, height);
    uint8_t* const pixels = slot.page->Pixels();
    for (int row = 0; row < height; row++)
        std::copy_n(bitmap.buffer + static_cast<ptrdiff_t>(row) * bitmap.pitch, width,
                    pixels + (slot.y + height - 1 - row) * Atlas::PageSize + slot.x);
    slot.page->MarkDirty(slot.y - 1, slot.y + height + 1);  // with the blank rows beside it

    constexpr float Page = Atlas::PageSize;
    const auto w = static_cast<float>(width), h = static_cast<float>(height);
    return {slot.page,
            {static_cast<float>(m_Face->glyph->bitmap_left),
             static_cast<float>(m_Face->glyph->bitmap_top) - h, w, h},
            {static_cast<float>(slot.x) / Page, static_cast<float>(slot.y) / Page, w / Page, h / Page}};
}

}  // namespace engine
