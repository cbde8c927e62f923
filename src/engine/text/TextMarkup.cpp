/*
 * Splits a text with tags into plain bytes, pieces of equal style and links, and keeps for each
 * plain byte the index it came from. Read walks through the text once: ReadTag changes the current
 * piece or declines the tag, and Add appends whatever is to be shown. A change of style only sets
 * m_PieceChanged, and the next Add then stores the piece, so tags without text between them yield
 * just one. AsLiteralText builds the same kind of result without looking for tags, and
 * EscapeMarkup prepares a text that Read turns back into itself.
 */
#include "engine/text/TextMarkup.h"

#include <charconv>

namespace engine {
namespace {

// U+FFFC stands for a sprite in the plain text.
constexpr std::string_view ObjectCharacter = "\uFFFC";

std::string_view Unquoted(std::string_view value) {
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"')
        return value.substr(1, value.size() - 2);
    return value;
}

// Separates a text from its markup.
class MarkupReader {
  public:
    MarkupReader(std::string_view text, Color color, bool isBold) : m_Text(text) {
        m_Piece.color = color;
        m_Piece.isBold = isBold;
    }

    MarkedText Read() {
        while (m_Position < m_Text.size()) {
            const size_t end =
                m_Text[m_Position] == '<' ? m_Text.find('>', m_Position) : std::string_view::npos;
            // A "<" that starts no valid tag is shown alone, and reading goes on right behind it.
            // In "<a <b>", the first ">" gives the tag "a <b", which is declined, but "<b>" is
            // still found afterwards.
            if (end != std::string_view::npos && ReadTag(m_Text.substr(m_Position + 1, end - m_Position - 1)))
                m_Position = end + 1;
            else
                Add(m_Text.substr(m_Position, 1), m_Position), m_Position++;
        }
        m_Result.sources.push_back(static_cast<int>(m_Text.size()));
        return std::move(m_Result);
    }

  private:
    void Add(std::string_view text, size_t source) {
        // A piece is stored together with its first byte, so none is empty, and a text with
        // nothing to show has no pieces at all.
        if (m_PieceChanged) {
            m_Piece.begin = m_Result.plain.size();
            m_Result.pieces.push_back(m_Piece);
            m_PieceChanged = false;
        }
        m_Result.plain += text;
        m_Result.sources.insert(m_Result.sources.end(), text.size(), static_cast<int>(source));
    }

    // Push, Pop and Set always return true, so that ReadTag can return their result: the tag was valid.
    template <class T>
    bool Push(std::vector<T>& outer, T& current, T value) {
        outer.push_back(current);
        current = value;
        return m_PieceChanged = true;
    }
    template <class T>
    bool Pop(std::vector<T>& outer, T& current) {
        // A closing tag without an opening one is swallowed and changes nothing.
        if (outer.empty()) return true;
        current = outer.back();
        outer.pop_back();
        return m_PieceChanged = true;
    }
    bool Set(bool& flag, bool value) {
        flag = value;
        return m_PieceChanged = true;
    }

    bool ReadColor(std::string_view value) {
        Color color;
        return Color::TryParse(value, color) && Push(m_Colors, m_Piece.color, color);
    }

    bool ReadSize(std::string_view value) {
        float percent = 0.0f;
        const char* end = value.data() + value.size();
        const auto [stop, error] = std::from_chars(value.data(), end, percent);
        // Comparing stop + 1 with end first keeps *stop inside of the value. The range is tested
        // in this negated form so that NaN is declined too. "140%" becomes 1.4, which replaces an
        // outer scale instead of multiplying it.
        if (error != std::errc() || stop + 1 != end || *stop != '%' ||
            !(percent > 0.0f && percent <= 1000.0f))
            return false;
        return Push(m_Scales, m_Piece.scale, percent / 100.0f);
    }

    bool ReadSprite(std::string_view name) {
        m_Piece.sprite = name;
        m_PieceChanged = true;
        Add(ObjectCharacter, m_Position);
        // Otherwise the text after the sprite would carry its name too.
        m_Piece.sprite.clear();
        return m_PieceChanged = true;
    }

    bool ReadTag(std::string_view tag) {
        if (tag.starts_with('#')) return ReadColor(tag);
        if (tag.starts_with("color=#")) return ReadColor(tag.substr(6));
        if (tag.starts_with("size=")) return ReadSize(tag.substr(5));
        if (tag.starts_with("sprite name=")) return ReadSprite(Unquoted(tag.substr(12)));
        if (tag.starts_with("link=")) {
            m_Result.links.emplace_back(Unquoted(tag.substr(5)));
            // Links don't nest: a new one replaces the one before, and the closing tag leaves
            // none.
            m_Piece.link = static_cast<int>(m_Result.links.size()) - 1;
            return m_PieceChanged = true;
        }
        if (tag == "lt") {
            Add("<", m_Position);
            return true;
        }
        if (tag == "/color") return Pop(m_Colors, m_Piece.color);
        if (tag == "/size") return Pop(m_Scales, m_Piece.scale);
        if (tag == "/link") {
            m_Piece.link = -1;
            return m_PieceChanged = true;
        }
        if (tag == "u" || tag == "/u") return Set(m_Piece.isUnderlined, tag == "u");
        if (tag == "b" || tag == "/b") return Set(m_Piece.isBold, tag == "b");
        return false;
    }

    std::string_view m_Text;
    size_t m_Position = 0;
    MarkedText m_Result;
    TextPiece m_Piece;
    bool m_PieceChanged = true;
    std::vector<Color> m_Colors;
    std::vector<float> m_Scales;
};

}  // namespace

MarkedText ReadMarkup(std::string_view text, Color color, bool isBold) {
    return MarkupReader(text, color, isBold).Read();
}

std::string EscapeMarkup(std::string_view text) {
    std::string escaped;
    for (const char character : text) {
        escaped += character;
        // "<b>" becomes "<lt>b>". When that is read, "<" gets the source 0 and "b" the source 4.
        if (character == '<') escaped += "lt>";
    }
    return escaped;
}

MarkedText AsLiteralText(std::string_view text, Color color, bool isBold) {
    MarkedText result;
    result.plain = text;
    for (size_t i = 0; i <= text.size(); i++) result.sources.push_back(static_cast<int>(i));
    TextPiece piece;
    piece.color = color;
    piece.isBold = isBold;
    // Added even if the text is empty, unlike in ReadMarkup.
    result.pieces.push_back(piece);
    return result;
}

}  // namespace engine
