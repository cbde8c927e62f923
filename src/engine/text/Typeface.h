#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/math/Rect.h"

struct FT_FaceRec_;
struct hb_font_t;

namespace engine {

class Texture;

// One font file: its characters for shaping, and pictures of its glyphs at the sizes in use.
class Typeface {
  public:
    enum class Kind {
        Regular,
        Bold,
        Cyrillic,
        CyrillicBold,
        Japanese,
        JapaneseBold,
        Asian,  // in Chinese shapes
        AsianBold,
        Symbols,
        Emoji
    };
    static Typeface& Of(Kind kind);
    // The first typeface that has the character: the game's own letters, then those of the language.
    static Kind KindFor(char32_t character, bool isBold);

    bool Has(char32_t character) const;
    uint32_t GlyphNamed(const std::string& name) const;  // 0: none
    // Shapes in units of the font, of which one letter size has UnitsPerSize().
    hb_font_t* Shaper() const { return m_Shaper; }
    float UnitsPerSize() const { return m_UnitsPerSize; }

    struct Image {
        const Texture* texture = nullptr;  // none for a blank
        Rect place;                        // pixels from the pen on the base line
        Rect source;
    };
    // `shift` moves the glyph right by quarters of a pixel, so that small letters keep their distances.
    const Image& ImageOf(uint32_t glyph, float size, int shift);

  private:
    explicit Typeface(Kind kind);
    Image Draw(uint32_t glyph, int halfPixels, int shift);

    FT_FaceRec_* m_Face = nullptr;
    hb_font_t* m_Shaper = nullptr;
    float m_UnitsPerSize = 1000.0f;
    bool m_IsThickened = false;
    std::map<uint64_t, Image> m_Images;
};

}  // namespace engine
