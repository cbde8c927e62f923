#include "engine/text/TextLayout.h"

#include <hb.h>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/content/Content.h"
#include "engine/core/Utf8.h"
#include "engine/math/Numbers.h"
#include "engine/render/Texture.h"
#include "engine/text/LineBreaks.h"
#include "engine/text/SystemFonts.h"
#include "engine/text/TextMarkup.h"
#include "engine/text/Texts.h"
#include "engine/text/Typeface.h"
#include "engine/text/WritingDirection.h"

namespace engine {

// A glyph with its typeface and size, before it has a position.
struct ShapedGlyph {
    Typeface* face = nullptr;
    uint32_t glyph = 0;
    const TextPiece* piece = nullptr;
    float size = 0.0f;
    float advance = 0.0f;
    Vector2 offset = {};
    size_t begin = 0;  // its first byte in the plain text
    bool isBlank = false;
    WritingDirection direction = {};
    // For a sprite that is a picture instead of a glyph.
    std::shared_ptr<const Texture> picture = {};
};

namespace {

// Half the height of a capital letter, as a share of the font size. Capitals are centered in their line.
constexpr float HalfCapital = 0.355f;

// Decodes the UTF-8 character at `index`, and moves `index` to the next one.
char32_t DecodeCharacter(std::string_view text, size_t& index) {
    const auto first = static_cast<uint8_t>(text[index++]);
    if (first < 0x80) return first;
    int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    char32_t character = first & (0x3F >> more);
    for (; more > 0 && index < text.size() && !BeginsCharacter(text[index]); more--)
        character = (character << 6) | (text[index++] & 0x3F);
    return character;
}

bool IsBlank(char c) {
    return c == ' ' || c == '\t' || c == '\n' || c == '\r';
}

// Pictographs, and the invisible characters that join them or choose their style.
bool IsEmoji(char32_t character) {
    return (character >= 0x1F000 && character < 0x20000) || (character >= 0xFE00 && character <= 0xFE0F) ||
           character == 0x200D || character == 0x20E3;
}

constexpr char32_t FirstMark = 0x300;

// Accents and vowel signs, which are drawn together with their letter.
bool IsMark(char32_t character) {
    const auto code = static_cast<UChar32>(character);
    return character >= FirstMark &&
           (u_hasBinaryProperty(code, UCHAR_GRAPHEME_EXTEND) || u_charType(code) == U_COMBINING_SPACING_MARK);
}

// Joiners and the like, which only tell how to draw their neighbours.
bool IsInvisible(char32_t character) {
    return character >= FirstMark &&
           u_hasBinaryProperty(static_cast<UChar32>(character), UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

// Converts text to glyphs, with HarfBuzz. They are in the order of the text, whatever its direction.
class TextShaper {
  public:
    TextShaper(const MarkedText& text, const TextStyle& style)
        : m_Text(text), m_Style(style), m_Directions(FindWritingDirections(text.plain, !style.hasMarkup)) {}

    std::vector<ShapedGlyph> Shape() {
        for (size_t i = 0; i < m_Text.pieces.size(); i++) {
            const TextPiece& piece = m_Text.pieces[i];
            const size_t end =
                i + 1 < m_Text.pieces.size() ? m_Text.pieces[i + 1].begin : m_Text.plain.size();
            if (piece.sprite.empty())
                ShapePiece(piece, end);
            else
                AddSprite(piece);
        }
        for (ShapedGlyph& glyph : m_Glyphs) glyph.direction = DirectionAt(glyph.begin);
        return std::move(m_Glyphs);
    }

  private:
    // No language has more marks on one letter. A stranger's name could cover the lines above with them.
    static constexpr int MaxMarks = 8;

    WritingDirection DirectionAt(size_t index) const {
        return m_Directions.empty() ? WritingDirection() : m_Directions[index];
    }

    // Splits a piece of text at line ends, and where another typeface is needed or the direction changes.
    void ShapePiece(const TextPiece& piece, size_t end) {
        size_t begin = piece.begin;
        Typeface* face = nullptr;
        int markCount = 0;
        for (size_t next = begin; next < end;) {
            const size_t start = next;
            const char32_t character = DecodeCharacter(m_Text.plain, next);
            if (character == '\n') {
                ShapeRun(piece, face, begin, start);
                m_Glyphs.push_back(
                    {.piece = &piece, .size = m_Style.size * piece.scale, .begin = start, .isBlank = true});
                begin = next;
                continue;
            }
            const bool isMark = IsMark(character), isInvisible = IsInvisible(character);
            if (!isInvisible) markCount = isMark ? markCount + 1 : 0;
            if (markCount > MaxMarks) {
                ShapeRun(piece, face, begin, start);
                begin = next;
                continue;
            }
            const bool staysWithLast = start != begin && (isInvisible || (isMark && face->Has(character)));
            Typeface& needed = staysWithLast ? *face : Typeface::For(character, piece.isBold);
            if (start != begin && (&needed != face || DirectionAt(start).level != DirectionAt(begin).level)) {
                ShapeRun(piece, face, begin, start);
                begin = start;
            }
            face = &needed;
        }
        ShapeRun(piece, face, begin, end);
    }

    void ShapeRun(const TextPiece& piece, Typeface* face, size_t begin, size_t end) {
        if (begin >= end) return;
        const bool isRightToLeft = DirectionAt(begin).IsRightToLeft();
        hb_buffer_t* buffer = hb_buffer_create();
        hb_buffer_add_utf8(buffer, m_Text.plain.data(), static_cast<int>(m_Text.plain.size()),
                           static_cast<unsigned>(begin), static_cast<int>(end - begin));
        hb_buffer_set_direction(buffer, isRightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
        hb_buffer_guess_segment_properties(buffer);
        // Ligatures are off, because the caret can't stand between their letters. Kerning would move even
        // digits.
        const hb_feature_t features[] = {
            {HB_TAG('l', 'i', 'g', 'a'), 0, 0, ~0u},
            {HB_TAG('k', 'e', 'r', 'n'), m_Style.hasTabularDigits ? 0u : 1u, 0, ~0u}};
        hb_shape(face->Shaper(), buffer, features, 2);
        if (isRightToLeft) hb_buffer_reverse(buffer);  // HarfBuzz begins on the left
        unsigned count = 0;
        const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
        const float size = m_Style.size * piece.scale;
        const float unit = size / face->UnitsPerSize();
        const int widthOfDigits = m_Style.hasTabularDigits ? WidestDigit(face->Shaper()) : 0;
        for (unsigned i = 0; i < count; i++) {
            hb_glyph_position_t position = positions[i];
            if (widthOfDigits > 0 && IsDigit(m_Text.plain[infos[i].cluster])) {
                position.x_offset += (widthOfDigits - position.x_advance) / 2;
                position.x_advance = widthOfDigits;
            }
            size_t index = infos[i].cluster;
            // An emoji that no font contains is left out, because an empty box would tell the reader nothing.
            // So is a letter while its font is being looked for.
            const bool isLeftOut =
                infos[i].codepoint == 0 &&
                (IsEmoji(DecodeCharacter(m_Text.plain, index)) || SystemFonts::AreAwaited());
            m_Glyphs.push_back({.face = face,
                                .glyph = infos[i].codepoint,
                                .piece = &piece,
                                .size = size,
                                .advance = isLeftOut ? 0.0f : static_cast<float>(position.x_advance) * unit,
                                .offset = Vector2(static_cast<float>(position.x_offset),
                                                  static_cast<float>(position.y_offset)) *
                                          unit,
                                .begin = infos[i].cluster,
                                .isBlank = isLeftOut || IsBlank(m_Text.plain[infos[i].cluster])});
        }
        hb_buffer_destroy(buffer);
    }

    void AddSprite(const TextPiece& piece) {
        // Symbols are drawn a little larger than letters, which leave some room above and below.
        const float size = m_Style.size * piece.scale * 1.15f;
        ShapedGlyph sprite{.piece = &piece, .size = size, .advance = size, .begin = piece.begin};
        sprite.face = &Typeface::Of(Typeface::Kind::Symbols);
        sprite.glyph = sprite.face->GlyphNamed(piece.sprite);
        if (sprite.glyph == 0) {
            sprite.picture = LoadAsset<Texture>("pictures/" + piece.sprite);
            if (!sprite.picture) return;
            sprite.advance *=
                static_cast<float>(sprite.picture->Width()) / static_cast<float>(sprite.picture->Height());
        }
        m_Glyphs.push_back(std::move(sprite));
    }

    static bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }

    static int WidestDigit(hb_font_t* font) {
        int widest = 0;
        for (hb_codepoint_t digit = '0', glyph = 0; digit <= '9'; digit++)
            if (hb_font_get_nominal_glyph(font, digit, &glyph))
                widest = std::max<int>(widest, hb_font_get_glyph_h_advance(font, glyph));
        return widest;
    }

    const MarkedText& m_Text;
    const TextStyle& m_Style;
    const std::vector<WritingDirection> m_Directions;  // empty if all of the text runs from left to right
    std::vector<ShapedGlyph> m_Glyphs;
};

// A line of glyphs, from `begin` to before `end`.
struct Line {
    size_t begin = 0;
    size_t end = 0;
    float width = 0.0f;  // without blanks at its end
    float size = 0.0f;   // largest font size in the line
};

// Rates a line break; the highest value wins. Breaks between phrases are preferred only if the line is at
// least 60% full. Otherwise, some Japanese and Chinese lines would stay half empty.
int RateBreak(LineBreak parts, float width, float wrapWidth) {
    constexpr float MinFull = 0.6f;
    constexpr int WorthOfFullLine = 10;
    const bool isFull = parts > LineBreak::AsianWord && width >= MinFull * wrapWidth;
    return static_cast<int>(parts) + (isFull ? WorthOfFullLine : 0);
}

// Returns the line that begins at the glyph `begin`. It ends after a newline, at its best break, or where it
// is full, if its only word is too wide.
Line FitLine(const std::vector<ShapedGlyph>& glyphs, const std::vector<LineBreak>& breaks,
             const std::string& text, float wrapWidth, size_t begin) {
    Line line{begin, begin};
    Line fitting = line;  // the line up to the best break so far
    Line whole = line;    // the line up to the current character, which can have several glyphs
    // Breaks between the letters of a word are worse than this, and don't count.
    int best = static_cast<int>(LineBreak::Word);
    float x = 0.0f;
    for (; line.end < glyphs.size(); line.end++) {
        const ShapedGlyph& glyph = glyphs[line.end];
        if (line.end > begin && glyph.begin != glyphs[line.end - 1].begin) {
            whole = line;
            const int worth = RateBreak(breaks[glyph.begin], line.width, wrapWidth);
            if (worth >= best) {
                fitting = line;
                best = worth;
            }
        }
        x += glyph.advance;
        const bool isFull = wrapWidth > 0.0f && !glyph.isBlank && x > wrapWidth && whole.end > begin;
        if (isFull) return fitting.end > begin ? fitting : whole;
        if (!glyph.isBlank) line.width = x;
        line.size = std::max(line.size, glyph.size);
        if (text[glyph.begin] == '\n') {
            line.end++;
            return line;
        }
    }
    return line;
}

std::vector<Line> BreakLines(const std::vector<ShapedGlyph>& glyphs, const std::vector<LineBreak>& breaks,
                             const std::string& text, float size, float wrapWidth) {
    std::vector<Line> lines;
    bool beginsLine = true;  // also at the end of a text that is empty or ends with a newline
    for (size_t begin = 0; beginsLine || begin < glyphs.size(); begin = lines.back().end) {
        Line line = FitLine(glyphs, breaks, text, wrapWidth, begin);
        if (line.size == 0.0f) line.size = size;
        lines.push_back(line);
        beginsLine = line.end > begin && text[glyphs[line.end - 1].begin] == '\n';
    }
    return lines;
}

// Returns the left edge of each glyph in a line whose visible part begins at `x`. Blanks at the end of a line
// extend beyond it.
std::vector<float> LeftEdges(const std::vector<ShapedGlyph>& glyphs, const Line& line, float x) {
    size_t visibleEnd = line.end;
    while (visibleEnd > line.begin && glyphs[visibleEnd - 1].isBlank) visibleEnd--;
    std::vector<UBiDiLevel> levels;
    for (size_t i = line.begin; i < visibleEnd; i++) levels.push_back(glyphs[i].direction.level);
    std::vector<int32_t> order(levels.size());
    ubidi_reorderVisual(levels.data(), static_cast<int32_t>(levels.size()), order.data());
    std::vector<float> edges(line.end - line.begin);
    float right = x;
    for (const int32_t i : order) {
        edges[static_cast<size_t>(i)] = right;
        right += glyphs[line.begin + static_cast<size_t>(i)].advance;
    }
    for (size_t i = visibleEnd; i < line.end; i++) {
        const bool isOnLeft = glyphs[i].direction.IsInRightToLeftParagraph();
        if (isOnLeft) x -= glyphs[i].advance;
        edges[i - line.begin] = isOnLeft ? x : right;
        if (!isOnLeft) right += glyphs[i].advance;
    }
    return edges;
}

// Calculates the positions of the glyphs, line by line.
class TextPlacer {
  public:
    TextPlacer(const MarkedText& text, const TextStyle& style) : m_Text(text), m_Style(style) {}

    TextLayout Place(const std::vector<ShapedGlyph>& glyphs, const std::vector<Line>& lines) {
        for (const Line& line : lines) m_Layout.size.x = std::max(m_Layout.size.x, line.width);
        for (const Line& line : lines) PlaceLine(glyphs, line);
        m_Layout.lineTops.push_back(m_Top);
        m_Layout.size.y = -m_Top;
        return std::move(m_Layout);
    }

  private:
    using CaretStop = TextLayout::CaretStop;

    void PlaceLine(const std::vector<ShapedGlyph>& glyphs, const Line& line) {
        const float height = line.size * m_Style.lineSpacing;
        const float base = std::round(m_Top - height / 2.0f - line.size * HalfCapital);
        const float room = m_Layout.size.x - line.width;
        // Readers find the next line where their lines begin.
        const bool beginsOnRight =
            line.end > line.begin && glyphs[line.begin].direction.IsInRightToLeftParagraph();
        const float start = m_Style.align == TextAlign::Center                   ? room / 2.0f
                            : m_Style.align == TextAlign::Right || beginsOnRight ? room
                                                                                 : 0.0f;
        const float end = start + line.width;
        m_Layout.lineTops.push_back(m_Top);
        m_Layout.lineWidths.push_back(line.width);
        const std::vector<float> edges = LeftEdges(glyphs, line, start);
        for (size_t i = line.begin; i < line.end; i++) {
            const ShapedGlyph& glyph = glyphs[i];
            const float x = edges[i - line.begin];
            AddCaretStop(glyph, x);
            PlaceGlyph(glyph, {x, base});
            const bool isVisible = x >= start && x < end;  // false for a blank at the end of the line
            if (glyph.piece->isUnderlined && isVisible) AddUnderline(glyph, x, base);
            if (glyph.piece->link >= 0) AddToLink(*glyph.piece, {x, m_Top - height, glyph.advance, height});
        }
        const bool isEmpty = line.end == line.begin;
        const bool isLast =
            line.end >= glyphs.size() && (isEmpty || m_Text.plain[glyphs[line.end - 1].begin] != '\n');
        if (isLast) AddLastCaretStop(isEmpty ? CaretStop{.x = start} : m_Layout.caretStops.back());
        m_Top -= height;
        m_LineNumber++;
    }

    // Several glyphs can belong to one character, which still gets only one stop.
    void AddCaretStop(const ShapedGlyph& glyph, float x) {
        const int source = m_Text.sources[glyph.begin];
        const bool isRightToLeft = glyph.direction.IsRightToLeft();
        const float width = isRightToLeft ? -glyph.advance : glyph.advance;
        std::vector<CaretStop>& stops = m_Layout.caretStops;
        if (!stops.empty() && stops.back().character == source)
            stops.back().width += width;
        else
            stops.push_back({source, m_LineNumber, isRightToLeft ? x + glyph.advance : x, width,
                             glyph.direction.IsInRightToLeftParagraph()});
    }

    void AddLastCaretStop(const CaretStop& before) {
        m_Layout.caretStops.push_back({m_Text.sources.back(), m_LineNumber, before.x + before.width, 0.0f,
                                       before.isInRightToLeftParagraph});
    }

    void PlaceGlyph(const ShapedGlyph& glyph, Vector2 pen) {
        if (glyph.isBlank) return;
        pen += glyph.offset;
        TextLayout::Glyph placed{
            .color = glyph.piece->color, .character = m_Text.sources[glyph.begin], .line = m_LineNumber};
        const bool isSprite = !glyph.piece->sprite.empty();
        // The middle of a symbol is at the same height as that of a capital.
        if (isSprite)
            pen.y = std::round(pen.y + m_Style.size * glyph.piece->scale * HalfCapital - glyph.size / 2.0f);
        if (glyph.picture) {
            placed.texture = glyph.picture.get();
            placed.rect = {std::round(pen.x), pen.y, glyph.advance, glyph.size};
            placed.source = {0.0f, 0.0f, 1.0f, 1.0f};
            m_Layout.glyphs.push_back(placed);
            return;
        }
        if (isSprite) pen.y += std::round(glyph.size * SymbolsBase);
        // Horizontal positions are rounded to quarters of a pixel; see Typeface::ImageOf.
        const float quarters = std::floor(pen.x * 4.0f + 0.5f);
        const float column = std::floor(quarters / 4.0f);
        placed.rect = {column, std::round(pen.y), 0.0f, 0.0f};
        m_Layout.undrawn.push_back({m_Layout.glyphs.size(), glyph.face, glyph.glyph, glyph.size,
                                    static_cast<int>(quarters - column * 4.0f)});
        m_Layout.glyphs.push_back(placed);
    }

    void AddUnderline(const ShapedGlyph& glyph, float x, float base) {
        const float thickness = std::max(1.0f, std::round(glyph.size / 14.0f));
        m_Layout.glyphs.push_back({.rect = {x, base - 2.0f * thickness - 1.0f, glyph.advance, thickness},
                                   .color = glyph.piece->color,
                                   .character = m_Text.sources[glyph.begin],
                                   .line = m_LineNumber});
    }

    void AddToLink(const TextPiece& piece, const Rect& rect) {
        const std::string& id = m_Text.links[static_cast<size_t>(piece.link)];
        if (piece.link != m_Link || m_LinkLine != m_LineNumber) m_Layout.links.push_back({id, rect});
        m_Link = piece.link;
        m_LinkLine = m_LineNumber;
        Rect& whole = m_Layout.links.back().rect;
        const float right = std::max(whole.Max().x, rect.Max().x);
        whole.x = std::min(whole.x, rect.x);
        whole.width = right - whole.x;
    }

    // The lower edge of a symbol's square lies below its baseline by this share of its size.
    static constexpr float SymbolsBase = 0.125f;

    const MarkedText& m_Text;
    const TextStyle& m_Style;
    TextLayout m_Layout;
    float m_Top = 0.0f;
    int m_LineNumber = 0;
    int m_Link = -1;
    int m_LinkLine = -1;
};

}  // namespace

struct ShapedText::Parts {
    std::string source;
    TextStyle style;
    uint32_t textsVersion = Texts::Version();  // the language decides which fonts are used
    MarkedText text = style.hasMarkup ? ReadMarkup(source, style.color, style.isBold)
                                      : AsLiteralText(source, style.color, style.isBold);
    std::vector<ShapedGlyph> glyphs = TextShaper(text, style).Shape();
    std::vector<LineBreak> breaks = std::vector<LineBreak>(text.plain.size() + 1);
    bool hasBreaks = false;  // they are only needed for lines of limited width
};

std::shared_ptr<ShapedText::Parts> ShapedText::Shape(std::string_view text, const TextStyle& style) {
    // A label asks for the same text several times: to be measured, to fit into its row, to balance its lines
    // and to be painted. Never destroyed, because the texts may hold pictures (see TheAtlas).
    static auto& latest = *new std::array<std::shared_ptr<Parts>, 32>();
    static size_t next = 0;
    const auto isSame = [&](const std::shared_ptr<Parts>& other) {
        return other && other->style == style && other->source == text &&
               other->textsVersion == Texts::Version();
    };
    if (const auto found = std::ranges::find_if(latest, isSame); found != latest.end()) return *found;
    return latest[next++ % latest.size()] = std::shared_ptr<Parts>(new Parts{std::string(text), style});
}

ShapedText::ShapedText(std::string_view text, const TextStyle& style) : m_Parts(Shape(text, style)) {}

ShapedText::~ShapedText() = default;

TextLayout ShapedText::LayOut(float wrapWidth) {
    auto& [source, style, textsVersion, text, glyphs, breaks, hasBreaks] = *m_Parts;
    if (wrapWidth > 0.0f && !std::exchange(hasBreaks, true)) breaks = FindLineBreaks(text.plain);
    return TextPlacer(text, style)
        .Place(glyphs, BreakLines(glyphs, breaks, text.plain, style.size, wrapWidth));
}

TextLayout LayOutText(std::string_view text, const TextStyle& style) {
    TextLayout layout = ShapedText(text, style).LayOut(style.wrapWidth);
    DrawGlyphs(layout);
    return layout;
}

void DrawGlyphs(TextLayout& layout) {
    if (layout.undrawn.empty()) return;
    for (const TextLayout::Undrawn& undrawn : layout.undrawn) {
        const Typeface::GlyphImage& image =
            undrawn.face->ImageOf(undrawn.number, undrawn.size, undrawn.shift);
        TextLayout::Glyph& glyph = layout.glyphs[undrawn.index];
        glyph.texture = image.texture;
        glyph.source = image.source;
        glyph.rect = {glyph.rect.x + image.rect.x, glyph.rect.y + image.rect.y, image.rect.width,
                      image.rect.height};
    }
    layout.undrawn.clear();
    std::erase_if(layout.glyphs, [](const TextLayout::Glyph& glyph) { return glyph.rect.width <= 0.0f; });
}

bool FontHasCharacter(char32_t character) {
    return Typeface::Of(Typeface::Kind::Regular).Has(character) ||
           Typeface::Of(Typeface::Kind::Asian).Has(character);
}

}  // namespace engine
