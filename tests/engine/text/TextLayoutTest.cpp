#include "engine/text/TextLayout.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Utf8.h"
#include "engine/text/Texts.h"

using namespace engine;

namespace {

// The letters as they stand on the screen, from left to right, with a slash between two lines.
std::string ShownLetters(std::string_view text, const TextStyle& style) {
    std::vector<TextLayout::Glyph> glyphs = LayOutText(text, style).glyphs;
    std::ranges::sort(glyphs, {}, [](const TextLayout::Glyph& glyph) {
        return std::pair(glyph.line, glyph.rect.Center().x);
    });
    std::string letters;
    int line = 0;
    for (const TextLayout::Glyph& glyph : glyphs) {
        if (std::exchange(line, glyph.line) != glyph.line) letters += '/';
        letters += CutToCharacters(text.substr(static_cast<size_t>(glyph.character)), 1);
    }
    return letters;
}

}  // namespace

TEST(Font, MarkupGivesEachStretchItsLook) {
    const TextStyle style{.size = 20.0f};
    const TextLayout text =
        LayOutText("a<#FF0000>b</color><size=200%>c</size><link=\"x\">d</link><sprite name=\"undo\">", style);
    ASSERT_EQ(text.glyphs.size(), 5u);
    EXPECT_EQ(text.glyphs[0].color, Color::White());
    EXPECT_EQ(text.glyphs[1].color, Color(1.0f, 0.0f, 0.0f));
    EXPECT_NEAR(text.glyphs[2].rect.height, 2.0f * text.glyphs[0].rect.height, 2.0f);
    ASSERT_EQ(text.links.size(), 1u);
    EXPECT_EQ(text.links[0].id, "x");
    EXPECT_EQ(text.glyphs[3].character, 48);  // where the d is in the text, in bytes
    EXPECT_GT(text.glyphs[4].rect.width, 8.0f);

    // Names of players are shown as they were typed. Signs that aren't valid markup are also shown.
    EXPECT_EQ(LayOutText("<b>", {.hasMarkup = false}).glyphs.size(), 3u);
    EXPECT_EQ(LayOutText("1<2>0", style).glyphs.size(), 5u);
}

TEST(Font, ANumberWithEvenDigitsStandsStillWhileItChanges) {
    const TextStyle even{.size = 20.0f, .hasTabularDigits = true};
    EXPECT_NEAR(LayOutText("$111  0.15m", even).size.x, LayOutText("$489  4.07m", even).size.x, 0.01f);
    EXPECT_LT(LayOutText("111", {.size = 20.0f}).size.x, LayOutText("111", even).size.x);
}

TEST(Font, LinesBreakBetweenWordsAndBetweenAsianPhrases) {
    struct Case {
        const char* text;
        float wrapWidth;
        std::vector<int> firstCharacters;  // where each line should start, in bytes
        const char* language = "en";
    };
    const Case cases[] = {
        {"one two\nthree", 0.0f, {0, 8}},
        {"one two three", 90.0f, {0, 8}},
        {"unbreakable", 70.0f, {0, 5}},
        {"橋を架けよう", 50.0f, {0, 6, 12}},
        {"橋を架けよう", 105.0f, {0, 6}, "ja"},
        {"木材を押そう", 85.0f, {0, 9}, "ja"},  // no break after 押, which belongs to the next letters
        {"森人々が",
         45.0f,
         {0, 3, 9},
         "ja"},  // no break before 々 even where the phrase is too long for the line
        {"旗を橋のてっぺん", 145.0f, {0, 12}, "ja"},
        {"赤い旗や橋", 85.0f, {0, 12}, "ja"},
        {"車は橋を見ている", 145.0f, {0, 12}, "ja"},
        {"では 'F1' で", 85.0f, {0, 7}, "ja"},              // a particle stays with the key's name
        {"旗を三角形木材で支える", 145.0f, {0, 15}, "ja"},  // no line of only two letters
        {"다리를 놓아요", 105.0f, {0, 10}, "ko"},
        {"나무 3개", 65.0f, {0, 7}, "ko"},
        {"大的推土机", 85.0f, {0, 6}, "zh-CN"},
        {"公路木材的", 85.0f, {0, 6}, "zh-CN"},
        {"红色的液压杆", 105.0f, {0, 9}, "zh-CN"},  // a word that the dictionary doesn't have
        {"C'est peut-être", 110.0f, {0, 6}, "fr"},
        {"peut-être", 60.0f, {0, 5}, "fr"},  // breaks at the hyphen if there is no other way
        {"Die Werkstatt-Kampagne", 180.0f, {0, 14}, "de"},
        {"", 50.0f, {0}},
        {"a\n", 0.0f, {0, 2}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.text);
        Texts::SetLanguage(c.language);
        const TextLayout text = LayOutText(c.text, {.size = 20.0f, .wrapWidth = c.wrapWidth});
        std::vector<int> found;
        for (const TextLayout::CaretStop& stop : text.caretStops)
            if (found.size() == static_cast<size_t>(stop.line)) found.push_back(stop.character);
        EXPECT_EQ(found, c.firstCharacters);
        // A line is 1.2 times as high as its letters.
        EXPECT_FLOAT_EQ(text.size.y, 24.0f * static_cast<float>(found.size()));
        EXPECT_TRUE(c.wrapWidth == 0.0f || text.size.x <= c.wrapWidth);
    }
}

// Some characters look different in Japanese and Chinese.
TEST(Font, JapaneseReadersSeeJapaneseShapes) {
    const auto shape = [](const char* character, const char* language, bool isBold = false) {
        Texts::SetLanguage(language);
        const TextLayout text = LayOutText(character, {.isBold = isBold});
        return text.glyphs.empty() ? Vector2() : text.glyphs[0].source.Min();
    };
    EXPECT_NE(shape("直", "ja"), shape("直", "zh-CN"));
    EXPECT_NE(shape("直", "ja"), shape("直", "ja", true));
    // Japanese doesn't have this character, so it gets the Chinese shape
    EXPECT_EQ(shape("们", "ja"), shape("们", "zh-CN"));
}

TEST(Font, HasLettersOfAllLanguages) {
    for (const char32_t character : U"Añß Жłツ橋다。") EXPECT_TRUE(!character || FontHasCharacter(character));
    EXPECT_FALSE(FontHasCharacter(U'\U0001F600'));
}

TEST(Font, AnEmojiIsDrawnOrLeftOutButNeverABox) {
    EXPECT_EQ(LayOutText("😀", {}).glyphs.size(), 1u);
    // An emoji that is newer than our fonts, and the invisible character that makes a heart red. Both are
    // left out.
    EXPECT_EQ(LayOutText("a\U0001FAE0b\uFE0F", {}).glyphs.size(), 2u);
}

TEST(Font, HebrewAndArabicRunToTheLeftButNumbersAndLatinWordsAmongThemDoNot) {
    struct Case {
        const char* text;
        const char* shown;
        TextStyle style{.size = 20.0f, .hasMarkup = false};
    };
    const TextStyle narrow{.size = 20.0f, .wrapWidth = 90.0f, .hasMarkup = false};
    const Case cases[] = {
        {"Gorge (גשר 42)", "Gorge(42רשג)"},
        {"גשר 42 Ada!", "!Ada42רשג"},
        {"גשר 42 Ada!", "42רשגAda!", {.size = 20.0f}},  // a sentence of the game keeps its own direction
        {"גשר abc defg אב", "abcרשג/באdefg", narrow},
        {"\u202Eabc \u2067def", "abcdef"},  // a stranger can't turn what stands beside his name
    };
    for (const Case& c : cases) EXPECT_EQ(ShownLetters(c.text, c.style), c.shown) << c.text;
}

TEST(Font, TheSystemsFontsHaveWhatTheGamesOwnLack) {
    ASSERT_FALSE(FontHasCharacter(U'ب'));
    // At the beginning and at the end of a word, this letter has two shapes. Boxes would look the same.
    const TextLayout text = LayOutText("بب", {.size = 20.0f});
    ASSERT_EQ(text.glyphs.size(), 2u);
    EXPECT_NE(text.glyphs[0].rect.Size(), text.glyphs[1].rect.Size());
}

TEST(Font, MarksStayWithTheirLetter) {
    const TextLayout text = LayOutText("שִׁבִ", {.size = 20.0f, .wrapWidth = 1.0f});
    std::vector<int> stops;
    for (const TextLayout::CaretStop& stop : text.caretStops) stops.push_back(stop.character);
    EXPECT_EQ(stops, (std::vector{0, 6, 10}));
    EXPECT_EQ(text.lineWidths.size(), 2u);
    // A stranger's name can't cover the lines above.
    std::string pile = "a";
    for (int i = 0; i < 1000; i++) pile += "\u0301";
    EXPECT_LT(LayOutText(pile, {}).glyphs.size(), 12u);
}
