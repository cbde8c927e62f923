#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Painter.h"

// Shaped text in the game's letters, with others behind them for Japanese, Korean, Chinese and symbols.
namespace engine {

enum class TextAlign { Left, Center, Right };

struct TextStyle {
    float size = 24.0f;  // height of a line's letters in pixels of the picture
    float lineSpacing = 1.2f;
    float wrapWidth = 0.0f;  // 0: lines break only where the text says so
    TextAlign align = TextAlign::Left;
    Color color = Color::White();
    bool isBold = false;
    bool hasMarkup = true;  // players' own texts are shown to the letter
};

// One line break or color change of the markup never splits what belongs together in a script.
struct TextLayout {
    struct Glyph {
        const Texture* texture = nullptr;
        Rect place;   // pixels from the upper left corner of the text, y downwards is negative
        Rect source;  // in the texture, 0 to 1
        Color color;
        int character = 0;  // the byte in the text that it came from
        int line = 0;
    };
    struct Link {
        std::string id;
        Rect place;
    };
    std::vector<Glyph> glyphs;
    std::vector<Link> links;
    std::vector<float> lineWidths;
    Vector2 size;
};

// Markup: <#RRGGBB>, <color=#RRGGBB>, </color>, <size=140%>, </size>, <sprite name="...">, <link="id">,
// </link>, <u>, </u>, <b>, </b>.
TextLayout LayOutText(std::string_view text, const TextStyle& style);
void PaintText(Painter& painter, const TextLayout& layout, Vector2 upperLeft, float scale = 1.0f,
               float alpha = 1.0f);
// Whether the game's own letters or those behind them hold the character.
bool FontHasCharacter(char32_t character);

}  // namespace engine
