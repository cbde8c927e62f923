#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <unordered_map>

#include "engine/math/Rect.h"

struct FT_FaceRec_;
struct hb_font_t;

namespace engine {

class Texture;
struct FontFile;

// A font: the data for shaping text, and images of its glyphs in all sizes that are in use.
class Typeface {
  public:
    enum class Kind {
        Regular,
        Bold,
        Cyrillic,
        CyrillicBold,
        Japanese,
        JapaneseBold,
        Asian,  // Chinese and Korean
        AsianBold,
        Symbols,
        Emoji
    };
    static Typeface& Of(Kind kind);
    // Returns the first font that has the character: the game's own, then that of the current language, then
    // the others, then the system's.
    static Typeface& For(char32_t character, bool isBold);

    bool Has(char32_t character) const;
    uint32_t GlyphNamed(const std::string& name);  // 0 if there is no such glyph
    // Shaping with this font gives lengths in font units. UnitsPerSize() of them are as long as the font
    // size.
    hb_font_t* Shaper() const { return m_Shaper; }
    float UnitsPerSize() const { return m_UnitsPerSize; }

    struct GlyphImage {
        const Texture* texture = nullptr;  // null for a blank
        Rect rect;                         // in pixels, relative to the pen's position on the baseline
        // Part of the texture, from 0 to 1.
        Rect source;
    };
    // `shift` moves the glyph to the right by 0 to 3 quarters of a pixel, so that small letters are evenly
    // spaced.
    const GlyphImage& ImageOf(uint32_t glyph, float size, int shift);

  private:
    Typeface(const FontFile& file, bool isThickened);
    GlyphImage Draw(uint32_t glyph, int halfPixels, int shift);

    FT_FaceRec_* m_Face = nullptr;
    hb_font_t* m_Shaper = nullptr;
    float m_UnitsPerSize = 1000.0f;
    bool m_IsThickened = false;
    std::map<uint64_t, GlyphImage> m_Images;
    std::unordered_map<std::string, uint32_t> m_GlyphsByName;  // empty until GlyphNamed() is called
};

}  // namespace engine
