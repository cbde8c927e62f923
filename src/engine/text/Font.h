#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector2.h"

// Shaped text in the game's letters, with others behind them for Russian, Japanese, Korean, Chinese and
// symbols.
namespace engine {

class Texture;

enum class TextAlign { Left, Center, Right };

struct TextStyle {
    float size = 24.0f;  // of the letters, in pixels of the picture
    float lineSpacing = 1.2f;
    float wrapWidth = 0.0f;             // 0: lines break only where the text says so
    TextAlign align = TextAlign::Left;  // of the lines to each other, within the widest
    Color color = Color::White();
    bool isBold = false;
    bool hasMarkup = true;  // players' own texts are shown to the letter
};

// Places are pixels from the upper left corner of the text; y grows upwards, so it is never positive.
struct TextLayout {
    struct Glyph {
        const Texture* texture = nullptr;  // none for the bar under underlined text
        Rect place = {};
        Rect source = {};  // in the texture, 0 to 1
        Color color = {};
        int character = 0;  // the byte in the text that it came from
        int line = 0;
    };
    struct Link {
        std::string id;
        Rect place;  // one for each line that it runs over
    };
    // Where a caret can stand: before each character of the text, and after the last.
    struct Stop {
        int character = 0;
        int line = 0;
        float x = 0.0f;
    };
    std::vector<Glyph> glyphs;
    std::vector<Link> links;
    std::vector<Stop> stops;
    std::vector<float> lineWidths;
    std::vector<float> lineTops;  // of each line, and the lower edge of the last
    Vector2 size;
};

// Markup: <#RRGGBB>, <color=#RRGGBB>, </color>, <size=140%>, </size>, <sprite name="...">, <link="id">,
// </link>, <u>, </u>, <b>, </b>. A sprite is a symbol by its name, or a picture of content/pictures/.
// What is no markup is shown as it stands.
TextLayout LayOutText(std::string_view text, const TextStyle& style);
// Whether the game's own letters or those behind them hold the character.
bool FontHasCharacter(char32_t character);

}  // namespace engine
