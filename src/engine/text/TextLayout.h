#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector2.h"

// Lays out text as glyphs with positions, ready to be drawn. The game's own font comes first. Other fonts
// follow for Russian, Japanese, Korean, Chinese and symbols, and the system's for all other scripts.
namespace engine {

class Texture;
class Typeface;

enum class TextAlign { Left, Center, Right };

struct TextStyle {
    float size = 24.0f;  // font size in pixels
    float lineSpacing = 1.2f;
    float wrapWidth = 0.0f;             // 0 means that lines end only at line breaks in the text
    TextAlign align = TextAlign::Left;  // aligns the lines within the widest one
    Color color = Color::White();
    bool isBold = false;
    bool hasMarkup = true;          // false for texts by players, which are shown exactly as they were typed
    bool hasTabularDigits = false;  // a number stands still while it changes
    bool operator==(const TextStyle&) const = default;
};

// Positions are in pixels from the upper left corner of the text. y grows upwards, so it is never positive
// here.
struct TextLayout {
    struct Glyph {
        const Texture* texture = nullptr;  // null for the line under underlined text
        Rect rect = {};
        Rect source = {};  // part of the texture, from 0 to 1
        Color color = {};
        int character = 0;  // index of its first byte in the text
        int line = 0;
    };
    struct Link {
        std::string id;
        Rect rect;  // a link over several lines has one entry for each of them
    };
    // Where the caret can stand: before each character and after the last, in the order of the text. Marks
    // belong to the character before them.
    struct CaretStop {
        int character = 0;
        int line = 0;
        float x = 0.0f;
        float width = 0.0f;  // of the character; negative if it is written from right to left
        bool isInRightToLeftParagraph = false;
    };
    // A glyph without its image yet.
    struct Undrawn {
        size_t index = 0;  // in `glyphs`
        Typeface* face = nullptr;
        uint32_t number = 0;
        float size = 0.0f;
        int shift = 0;  // see Typeface::ImageOf
    };
    std::vector<Glyph> glyphs;
    std::vector<Undrawn> undrawn;
    std::vector<Link> links;
    std::vector<CaretStop> caretStops;
    std::vector<float> lineWidths;
    std::vector<float> lineTops;  // upper edge of each line, followed by the lower edge of the last one
    Vector2 size;
};

// Markup: <#RRGGBB>, <color=#RRGGBB>, </color>, <size=140%>, </size>, <sprite name="...">, <link="id">,
// </link>, <u>, </u>, <b>, </b>. A sprite is the name of a symbol or of a picture in content/pictures/.
// Anything else in angle brackets is shown as normal text.
TextLayout LayOutText(std::string_view text, const TextStyle& style);

// For trying where and how large a text fits: finds its glyphs once for all widths, and leaves out their
// images, which take longest.
class ShapedText {
  public:
    ShapedText(std::string_view text, const TextStyle& style);
    ~ShapedText();
    TextLayout LayOut(float wrapWidth);

  private:
    struct Parts;
    static std::shared_ptr<Parts> Shape(std::string_view text, const TextStyle& style);
    const std::shared_ptr<Parts> m_Parts;
};
void DrawGlyphs(TextLayout& layout);  // adds the images that are missing

// True if the game's font or a fallback font for text contains the character. Symbols and emoji don't count.
bool FontHasCharacter(char32_t character);

}  // namespace engine
