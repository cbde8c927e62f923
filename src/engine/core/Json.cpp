#include "engine/core/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>
#include <nlohmann/json.hpp>

#include "engine/core/Limits.h"

namespace engine {
namespace {

// Rounds towards zero.
int64_t CutToInteger(double value) {
    constexpr double Limit = 9223372036854775807.0;
    if (std::isnan(value)) return 0;
    if (value >= Limit) return std::numeric_limits<int64_t>::max();
    if (value <= -Limit) return std::numeric_limits<int64_t>::min();
    return static_cast<int64_t>(value);
}

// -0.0 is a whole number, but an integer can't store its sign.
bool IsNegativeZero(double value) {
    return value == 0.0 && std::signbit(value);
}

template <class Number>
void AppendNumber(std::string& text, Number value) {
    char digits[40];
    const auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
    text.append(digits, end);
}

void AppendQuoted(std::string& text, const std::string& value) {
    // Invalid UTF-8 is replaced instead of causing an error, because saving must not fail on a player's text.
    text += nlohmann::json(value).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

}  // namespace

// Builds a Json while the library parses the text. Otherwise, the library would first build a tree of its
// own.
class JsonBuilder {
  public:
    using number_integer_t = nlohmann::json::number_integer_t;
    using number_unsigned_t = nlohmann::json::number_unsigned_t;
    using number_float_t = nlohmann::json::number_float_t;
    using string_t = nlohmann::json::string_t;
    using binary_t = nlohmann::json::binary_t;

    explicit JsonBuilder(Json& root) : m_Root(root) {}
    std::string error;

    bool null() { return Put(Json()); }
    bool boolean(bool value) { return Put(Json(value)); }
    bool number_integer(number_integer_t value) { return Put(Json(value)); }
    bool number_unsigned(number_unsigned_t value) {
        constexpr uint64_t Most = std::numeric_limits<int64_t>::max();
        return Put(value <= Most ? Json(static_cast<int64_t>(value)) : Json(static_cast<double>(value)));
    }
    bool number_float(number_float_t value, const string_t& digits) {
        Json number(value);
        // Converted directly from the text. A conversion by way of double would round twice and could miss
        // the nearest float.
        std::from_chars(digits.data(), digits.data() + digits.size(), number.m_Single);
        return Put(std::move(number));
    }
    bool string(string_t& value) { return Put(Json(std::move(value))); }
    bool binary(binary_t&) { return false; }
    bool start_object(size_t) { return Open(Json::NewObject()); }
    bool start_array(size_t) { return Open(Json::NewArray()); }
    bool end_object() { return Close(); }
    bool end_array() { return Close(); }
    bool key(string_t& value) {
        m_Key = std::move(value);
        return true;
    }
    bool parse_error(size_t, const std::string&, const nlohmann::json::exception& exception) {
        error = exception.what();
        if (const size_t at = error.find("line "); at != std::string::npos) error.erase(0, at);
        return false;
    }

  private:
    bool Put(Json value) {
        Append(std::move(value));
        return true;
    }
    Json* Append(Json value) {
        if (m_Open.empty()) {
            m_Root = std::move(value);
            return &m_Root;
        }
        Json& parent = *m_Open.back();
        if (parent.IsArray()) return &parent.m_Items.emplace_back(std::move(value));
        return &parent.m_Members.emplace_back(std::move(m_Key), std::move(value)).second;
    }
    bool Open(Json value) {
        if (m_Open.size() >= Limits::JsonNesting) {
            error = Limits::JsonTooDeep;
            return false;
        }
        m_Open.push_back(Append(std::move(value)));
        return true;
    }
    bool Close() {
        m_Open.pop_back();
        return true;
    }

    Json& m_Root;
    std::vector<Json*> m_Open;
    std::string m_Key;
};

Json::Json(int64_t value)
    : m_Kind(Kind::Number),
      m_IsWhole(true),
      m_Single(static_cast<float>(value)),
      m_Number(static_cast<double>(value)),
      m_Integer(value) {}

Json::Json(float value) : Json(static_cast<double>(value)) {
    m_IsSingle = true;
    m_Single = value;
}

// A double can hold every whole number up to 9e15. Beyond that, a whole value may be a rounded one.
Json::Json(double value)
    : m_Kind(Kind::Number),
      m_IsWhole(std::trunc(value) == value && std::fabs(value) < 9e15),
      m_Single(static_cast<float>(value)),
      m_Number(value),
      m_Integer(CutToInteger(value)) {}

Json Json::NewArray() {
    Json json;
    json.m_Kind = Kind::Array;
    return json;
}

Json Json::NewObject() {
    Json json;
    json.m_Kind = Kind::Object;
    return json;
}

Json Json::Parse(std::string_view text, std::string& error) {
    Json root;
    JsonBuilder builder(root);
    if (nlohmann::json::sax_parse(text.begin(), text.end(), &builder)) return root;
    error = builder.error.empty() ? "unreadable" : builder.error;
    return {};
}

const Json* Json::Find(std::string_view key) const {
    for (const Member& member : m_Members)
        if (member.first == key) return &member.second;
    return nullptr;
}

const Json& Json::operator[](std::string_view key) const {
    static const Json none;
    const Json* found = Find(key);
    return found ? *found : none;
}

void Json::Set(std::string_view key, Json value) {
    for (Member& member : m_Members) {
        if (member.first != key) continue;
        member.second = std::move(value);
        return;
    }
    Add(std::string(key), std::move(value));
}

bool Json::IsShort() const {
    constexpr size_t MostOnOneLine = 8;
    const auto plain = [](const Json& json) { return !json.IsArray() && !json.IsObject(); };
    return m_Items.size() + m_Members.size() <= MostOnOneLine && std::ranges::all_of(m_Items, plain) &&
           std::ranges::all_of(m_Members, [&](const Member& m) { return plain(m.second); });
}

void Json::Write(std::string& text, int indent, int depth) const {
    switch (m_Kind) {
        case Kind::Null:
            text += "null";
            return;
        case Kind::Bool:
            text += m_Number != 0.0 ? "true" : "false";
            return;
        case Kind::Text:
            AppendQuoted(text, m_Text);
            return;
        case Kind::Number:
            if (m_Number == std::numeric_limits<double>::infinity())
                text += "\"infinity\"";  // content files use the same word
            else if (!std::isfinite(m_Number))
                text += "null";  // JSON has no way to write NaN or a negative infinity
            else if (IsNegativeZero(m_Number))
                text += "-0.0";  // without the point, it would be read as an integer, which loses the sign
            else if (m_IsWhole)
                AppendNumber(text, m_Integer);
            else if (m_IsSingle)
                AppendNumber(text, m_Single);
            else
                AppendNumber(text, m_Number);
            return;
        default:
            break;
    }
    const bool broken = indent > 0 && !IsShort();
    const auto newLine = [&](int level) {
        if (broken) text.append("\n").append(static_cast<size_t>(level) * indent, ' ');
    };
    const char* separator = "";
    const auto next = [&] {
        text += separator;
        separator = indent > 0 && !broken ? ", " : ",";
        newLine(depth + 1);
    };
    text += IsArray() ? '[' : '{';
    for (const Json& item : m_Items) {
        next();
        item.Write(text, indent, depth + 1);
    }
    for (const Member& member : m_Members) {
        next();
        AppendQuoted(text, member.first);
        text += indent > 0 ? ": " : ":";
        member.second.Write(text, indent, depth + 1);
    }
    if (!m_Items.empty() || !m_Members.empty()) newLine(depth);
    text += IsArray() ? ']' : '}';
}

std::string Json::ToText(int indent) const {
    std::string text;
    Write(text, indent, 0);
    if (indent > 0) text += '\n';
    return text;
}

namespace {

// The type of a value in the binary form, as its first byte.
enum class Tag : uint8_t { Null, False, True, Whole, Single, Double, Text, Array, Object };

class TreeWriter {
  public:
    std::vector<uint8_t> bytes;

    void Write(const Json& json) {
        switch (json.GetKind()) {
            case Json::Kind::Null:
                PutTag(Tag::Null);
                return;
            case Json::Kind::Bool:
                PutTag(json.AsBool() ? Tag::True : Tag::False);
                return;
            case Json::Kind::Text:
                PutTag(Tag::Text);
                PutText(json.AsText());
                return;
            case Json::Kind::Number:
                PutNumber(json);
                return;
            case Json::Kind::Array:
                PutTag(Tag::Array);
                Put(static_cast<uint32_t>(json.Items().size()));
                for (const Json& item : json.Items()) Write(item);
                return;
            case Json::Kind::Object:
                PutTag(Tag::Object);
                Put(static_cast<uint32_t>(json.Members().size()));
                for (const Json::Member& member : json.Members()) {
                    PutText(member.first);
                    Write(member.second);
                }
        }
    }

  private:
    void PutTag(Tag tag) { bytes.push_back(static_cast<uint8_t>(tag)); }
    template <class Number>
    void Put(Number value) {
        uint8_t raw[sizeof value];
        std::memcpy(raw, &value, sizeof value);
        bytes.insert(bytes.end(), raw, raw + sizeof value);
    }
    void PutText(const std::string& text) {
        Put(static_cast<uint32_t>(text.size()));
        bytes.insert(bytes.end(), text.begin(), text.end());
    }
    void PutNumber(const Json& json) {
        if (json.IsWhole() && !IsNegativeZero(json.AsDouble())) {
            PutTag(Tag::Whole);
            Put(json.AsInteger());
        } else if (json.AsFloat() == json.AsDouble() || std::isnan(json.AsDouble())) {
            PutTag(Tag::Single);
            Put(json.AsFloat());
        } else {
            PutTag(Tag::Double);
            Put(json.AsDouble());
        }
    }
};

class TreeReader {
  public:
    explicit TreeReader(const std::vector<uint8_t>& bytes) : m_Bytes(bytes) {}

    bool Read(Json& json, int depth = 0) {
        uint8_t tag = 0;
        if (depth > Limits::JsonNesting || !Take(tag)) return false;
        switch (static_cast<Tag>(tag)) {
            case Tag::Null:
                json = Json();
                return true;
            case Tag::False:
                json = Json(false);
                return true;
            case Tag::True:
                json = Json(true);
                return true;
            case Tag::Whole:
                return TakeNumber<int64_t>(json);
            case Tag::Single:
                return TakeNumber<float>(json);
            case Tag::Double:
                return TakeNumber<double>(json);
            case Tag::Text: {
                std::string text;
                if (!TakeText(text)) return false;
                json = Json(std::move(text));
                return true;
            }
            case Tag::Array:
                return ReadItems(json, depth);
            case Tag::Object:
                return ReadMembers(json, depth);
        }
        return false;
    }
    bool AtEnd() const { return m_Offset == m_Bytes.size(); }

  private:
    template <class Number>
    bool Take(Number& value) {
        if (m_Bytes.size() - m_Offset < sizeof value) return false;
        std::memcpy(&value, m_Bytes.data() + m_Offset, sizeof value);
        m_Offset += sizeof value;
        return true;
    }
    template <class Number>
    bool TakeNumber(Json& json) {
        Number value{};
        if (!Take(value)) return false;
        json = Json(value);
        return true;
    }
    bool TakeText(std::string& text) {
        uint32_t size = 0;
        if (!Take(size) || m_Bytes.size() - m_Offset < size) return false;
        text.assign(m_Bytes.begin() + m_Offset, m_Bytes.begin() + m_Offset + size);
        m_Offset += size;
        return true;
    }
    // The stored count of a damaged file can be huge, so no memory is reserved for it.
    bool ReadItems(Json& json, int depth) {
        uint32_t count = 0;
        if (!Take(count)) return false;
        json = Json::NewArray();
        for (uint32_t i = 0; i < count; i++) {
            Json item;
            if (!Read(item, depth + 1)) return false;
            json.Add(std::move(item));
        }
        return true;
    }
    bool ReadMembers(Json& json, int depth) {
        uint32_t count = 0;
        if (!Take(count)) return false;
        json = Json::NewObject();
        for (uint32_t i = 0; i < count; i++) {
            std::string key;
            Json value;
            if (!TakeText(key) || !Read(value, depth + 1)) return false;
            json.Add(std::move(key), std::move(value));
        }
        return true;
    }

    const std::vector<uint8_t>& m_Bytes;
    size_t m_Offset = 0;
};

}  // namespace

std::vector<uint8_t> ToBytes(const Json& json) {
    TreeWriter writer;
    writer.Write(json);
    return std::move(writer.bytes);
}

bool FromBytes(const std::vector<uint8_t>& bytes, Json& json) {
    TreeReader reader(bytes);
    if (reader.Read(json) && reader.AtEnd()) return true;
    json = Json();
    return false;
}

}  // namespace engine
