#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// A JSON value with everything in it. The members of an object keep their order. A number is stored as a
// float and as a double, so that both are exact.
class Json {
  public:
    enum class Kind : uint8_t { Null, Bool, Number, Text, Array, Object };
    using Member = std::pair<std::string, Json>;

    Json() = default;
    Json(bool value) : m_Kind(Kind::Bool), m_Number(value) {}
    Json(int value) : Json(static_cast<int64_t>(value)) {}
    Json(int64_t value);
    Json(float value);
    Json(double value);
    Json(std::string text) : m_Kind(Kind::Text), m_Text(std::move(text)) {}
    Json(std::string_view text) : Json(std::string(text)) {}
    Json(const char* text) : Json(std::string(text)) {}
    static Json NewArray();
    static Json NewObject();

    // If the text isn't valid JSON, this returns null, and `error` names the line and what is wrong. Invalid
    // UTF-8 is no error: U+FFFD takes its place.
    static Json Parse(std::string_view text, std::string& error);
    // If `indent` isn't 0, the text has several lines. Short arrays and objects of plain values stay on one
    // line.
    std::string ToText(int indent = 0) const;

    Kind GetKind() const { return m_Kind; }
    bool IsNull() const { return m_Kind == Kind::Null; }
    bool IsNumber() const { return m_Kind == Kind::Number; }
    bool IsText() const { return m_Kind == Kind::Text; }
    bool IsArray() const { return m_Kind == Kind::Array; }
    bool IsObject() const { return m_Kind == Kind::Object; }

    // The As functions return an empty value (false, 0 or "") if the value is of another kind.
    bool AsBool() const { return m_Kind == Kind::Bool && m_Number != 0.0; }
    double AsDouble() const { return m_Kind == Kind::Number ? m_Number : 0.0; }
    float AsFloat() const { return m_Kind == Kind::Number ? m_Single : 0.0f; }
    int64_t AsInteger() const { return m_Kind == Kind::Number ? m_Integer : 0; }  // rounded towards zero
    bool IsInteger() const { return m_Kind == Kind::Number && m_IsInteger; }
    const std::string& AsText() const { return m_Text; }

    const std::vector<Json>& Items() const { return m_Items; }
    const std::vector<Member>& Members() const { return m_Members; }
    const Json* Find(std::string_view key) const;        // the first member with this name, or null
    const Json& operator[](std::string_view key) const;  // a null value if there is no such member
    void Add(Json item) { m_Items.push_back(std::move(item)); }
    void Add(std::string key, Json value) { m_Members.emplace_back(std::move(key), std::move(value)); }
    void Set(std::string_view key, Json value);

  private:
    friend class JsonReader;
    void Write(std::string& text, int indent, int depth) const;
    bool IsShort() const;

    Kind m_Kind = Kind::Null;
    bool m_IsInteger = false;
    bool m_IsSingle = false;  // the number comes from a float, so 0.1f is written as 0.1
    float m_Single = 0.0f;
    double m_Number = 0.0;
    int64_t m_Integer = 0;
    std::string m_Text;
    std::vector<Json> m_Items;
    std::vector<Member> m_Members;
};

// A compact binary form, for saved files.
std::vector<uint8_t> ToBytes(const Json& json);
// If the bytes aren't exactly one complete value, this returns false, and `json` is null.
bool FromBytes(const std::vector<uint8_t>& bytes, Json& json);

}  // namespace engine
