/*
 * Converts JSON to a small XML dialect and back. The tag of an element tells the kind of value,
 * and an optional name attribute holds its key. Write and Reader both recurse through the tree and
 * must agree on the layout: apart from blanks around elements, Reader accepts little that Write
 * would not produce. It throws a runtime_error on the first mismatch, which callers of FromXml
 * have to expect.
 */
#include "foundation/JsonXml.h"

#include <stdexcept>
#include <utility>

using engine::Json;

namespace {

// The outermost element has depth 0, so 101 nested elements can be read and one more fails.
constexpr int MaxNesting = 100;  // keeps a damaged file from overflowing the stack
constexpr std::pair<char, std::string_view> Escapes[] = {
    {'&', "&amp;"}, {'<', "&lt;"}, {'>', "&gt;"}, {'"', "&quot;"}};

std::string Escaped(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        // Points at the loop's own copy of the character, so it has to be appended within this
        // pass.
        std::string_view shown(&c, 1);
        for (const auto& [character, entity] : Escapes)
            if (c == character) shown = entity;
        escaped += shown;
    }
    return escaped;
}

// Each escape is decoded once and then skipped, so "&amp;lt;" gives "&lt;" and not "<". An
// ampersand that begins no known escape stays as it is.
std::string Unescaped(std::string_view text) {
    std::string plain;
    while (!text.empty()) {
        std::pair<char, std::string_view> next{text[0], text.substr(0, 1)};
        for (const auto& escape : Escapes)
            if (text.starts_with(escape.second)) next = escape;
        plain += next.first;
        text.remove_prefix(next.second.size());
    }
    return plain;
}

void Write(std::string& xml, std::string_view name, const Json& json, int depth) {
    const std::string tag = json.IsObject()  ? "object"
                            : json.IsArray() ? "list"
                            : json.IsText()  ? "text"
                                             : "value";
    const std::string indent(4 * depth, ' ');
    xml += indent + "<" + tag + (name.empty() ? ">" : " name=\"" + Escaped(name) + "\">");
    if (json.IsObject() || json.IsArray()) {
        xml += '\n';
        for (const auto& [key, value] : json.Members()) Write(xml, key, value, depth + 1);
        for (const Json& item : json.Items()) Write(xml, "", item, depth + 1);
        xml += indent;
    } else {
        // Text is written without JSON quotes. The tag alone keeps the text "5" apart from the
        // number 5.
        xml += Escaped(json.IsText() ? json.AsText() : json.ToText());
    }
    xml += "</" + tag + ">\n";
}

class Reader {
  public:
    explicit Reader(std::string_view text) : m_Text(text) {}

    std::pair<std::string, Json> ReadElement(int depth = 0) {
        if (depth > MaxNesting) Fail();
        SkipBlanks();
        Expect("<");
        // The delimiter stays in the input, which is why the attribute is matched with its leading
        // space.
        const std::string tag(ReadUntil(" >"));
        std::string name;
        if (Accept(" name=\"")) {
            name = Unescaped(ReadUntil("\""));
            Expect("\"");
        }
        Expect(">");
        Json value = tag == "object" || tag == "list" ? ReadChildren(tag == "object", depth)
                                                      : ReadPlain(tag == "text");
        Expect("</" + tag + ">");
        return {std::move(name), std::move(value)};
    }

  private:
    Json ReadChildren(bool isObject, int depth) {
        Json json = isObject ? Json::NewObject() : Json::NewArray();
        // At the end of a truncated input the loop still enters ReadElement, where the missing "<"
        // throws, so it cannot run forever.
        for (SkipBlanks(); !m_Text.starts_with("</"); SkipBlanks()) {
            auto [name, value] = ReadElement(depth + 1);
            if (isObject)
                json.Add(std::move(name), std::move(value));
            else
                json.Add(std::move(value));
        }
        return json;
    }
    Json ReadPlain(bool isText) {
        const std::string content = Unescaped(ReadUntil("<"));
        if (isText) return content;
        std::string error;
        Json value = Json::Parse(content, error);
        if (!error.empty()) Fail();
        return value;
    }

    // If only blanks are left, the search returns npos, and the minimum turns that into the
    // remaining length.
    void SkipBlanks() { m_Text.remove_prefix(std::min(m_Text.find_first_not_of(" \r\n\t"), m_Text.size())); }
    // Stops before the first character that is in `ends`. If there is none, it takes the whole
    // rest, and the Expect that follows fails.
    std::string_view ReadUntil(std::string_view ends) {
        const std::string_view read = m_Text.substr(0, m_Text.find_first_of(ends));
        m_Text.remove_prefix(read.size());
        return read;
    }
    bool Accept(std::string_view expected) {
        if (!m_Text.starts_with(expected)) return false;
        m_Text.remove_prefix(expected.size());
        return true;
    }
    void Expect(std::string_view expected) {
        if (!Accept(expected)) Fail();
    }
    [[noreturn]] static void Fail() { throw std::runtime_error("no record in XML"); }

    // The part not yet read. It refers to the caller's text, which has to outlive the reader.
    std::string_view m_Text;
};

}  // namespace

std::string ToXml(std::string_view name, const Json& json) {
    std::string xml;
    Write(xml, name, json, 0);
    return xml;
}

// The name of the outermost element becomes the only key of a new object: what ToXml wrote from
// "a" and 5 comes back as {"a": 5}. Anything after that element is ignored.
Json FromXml(std::string_view text) {
    auto [name, value] = Reader(text).ReadElement();
    Json json = Json::NewObject();
    json.Add(std::move(name), std::move(value));
    return json;
}
