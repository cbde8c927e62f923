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
        m_Look.color = color;
        m_Look.isBold = isBold;
    }

    MarkedText Read() {
        while (m_Place < m_Text.size()) {
            const size_t end = m_Text[m_Place] == '<' ? m_Text.find('>', m_Place) : std::string_view::npos;
            if (end != std::string_view::npos && TakeTag(m_Text.substr(m_Place + 1, end - m_Place - 1)))
                m_Place = end + 1;
            else
                Add(m_Text.substr(m_Place, 1), m_Place), m_Place++;
        }
        m_Result.sources.push_back(static_cast<int>(m_Text.size()));
        return std::move(m_Result);
    }

  private:
    void Add(std::string_view text, size_t source) {
        if (m_LookChanged) {
            m_Look.begin = m_Result.plain.size();
            m_Result.pieces.push_back(m_Look);
            m_LookChanged = false;
        }
        m_Result.plain += text;
        m_Result.sources.insert(m_Result.sources.end(), text.size(), static_cast<int>(source));
    }

    // Push, Pop and Set always return true, so that TakeTag can return their result: the tag was valid.
    template <class T>
    bool Push(std::vector<T>& outer, T& current, T value) {
        outer.push_back(current);
        current = value;
        return m_LookChanged = true;
    }
    template <class T>
    bool Pop(std::vector<T>& outer, T& current) {
        if (outer.empty()) return true;
        current = outer.back();
        outer.pop_back();
        return m_LookChanged = true;
    }
    bool Set(bool& flag, bool value) {
        flag = value;
        return m_LookChanged = true;
    }

    bool TakeColor(std::string_view value) {
        Color color;
        return Color::TryParse(value, color) && Push(m_Colors, m_Look.color, color);
    }

    bool TakeSize(std::string_view value) {
        float percent = 0.0f;
        const char* end = value.data() + value.size();
        const auto [stop, error] = std::from_chars(value.data(), end, percent);
        if (error != std::errc() || stop + 1 != end || *stop != '%' ||
            !(percent > 0.0f && percent <= 1000.0f))
            return false;
        return Push(m_Scales, m_Look.scale, percent / 100.0f);
    }

    bool TakeSprite(std::string_view name) {
        m_Look.sprite = name;
        m_LookChanged = true;
        Add(ObjectCharacter, m_Place);
        m_Look.sprite.clear();
        return m_LookChanged = true;
    }

    bool TakeTag(std::string_view tag) {
        if (tag.starts_with('#')) return TakeColor(tag);
        if (tag.starts_with("color=#")) return TakeColor(tag.substr(6));
        if (tag.starts_with("size=")) return TakeSize(tag.substr(5));
        if (tag.starts_with("sprite name=")) return TakeSprite(Unquoted(tag.substr(12)));
        if (tag.starts_with("link=")) {
            m_Result.links.emplace_back(Unquoted(tag.substr(5)));
            m_Look.link = static_cast<int>(m_Result.links.size()) - 1;
            return m_LookChanged = true;
        }
        if (tag == "lt") {
            Add("<", m_Place);
            return true;
        }
        if (tag == "/color") return Pop(m_Colors, m_Look.color);
        if (tag == "/size") return Pop(m_Scales, m_Look.scale);
        if (tag == "/link") {
            m_Look.link = -1;
            return m_LookChanged = true;
        }
        if (tag == "u" || tag == "/u") return Set(m_Look.isUnderlined, tag == "u");
        if (tag == "b" || tag == "/b") return Set(m_Look.isBold, tag == "b");
        return false;
    }

    std::string_view m_Text;
    size_t m_Place = 0;
    MarkedText m_Result;
    TextPiece m_Look;
    bool m_LookChanged = true;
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
        if (character == '<') escaped += "lt>";
    }
    return escaped;
}

MarkedText WithoutMarkup(std::string_view text, Color color, bool isBold) {
    MarkedText result;
    result.plain = text;
    for (size_t i = 0; i <= text.size(); i++) result.sources.push_back(static_cast<int>(i));
    TextPiece look;
    look.color = color;
    look.isBold = isBold;
    result.pieces.push_back(look);
    return result;
}

}  // namespace engine
