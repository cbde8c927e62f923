/*
 * Turns values into bytes and back. Writing ends in Append() or in a plain insertion at the end of
 * the buffer; reading always passes through ReadBytes(), which checks the remaining size and
 * advances the offset. Nothing in the data tells the type of a value, so a record has to be read
 * with the matching functions in the order in which it was written. Strings and arrays begin with
 * their element count, and larger values are composed of the smaller ones.
 */
#include "foundation/ByteSerializer.h"

#include <unicode/utf8.h>

#include <algorithm>
#include <bit>
#include <limits>
#include <stdexcept>

#include "engine/math/Numbers.h"

namespace {

// Lengths of strings, string lists and bool arrays are stored in 16 bits.
constexpr size_t MaxCount = std::numeric_limits<uint16_t>::max();

// Shifting makes the result independent of the machine's byte order: the 16-bit value 0x0102
// becomes 02 01. The callers convert signed numbers and floats to unsigned integers first.
template <class T>
void Append(engine::Bytes& bytes, T value) {
    uint8_t encoded[sizeof(T)];
    for (size_t i = 0; i < sizeof(T); i++) encoded[i] = static_cast<uint8_t>(value >> (8 * i));
    bytes.insert(bytes.end(), encoded, encoded + sizeof(T));
}

// The count comes from the file and can be any number. It is compared with the remaining size, because adding
// it to the offset could overflow.
std::span<const uint8_t> ReadBytes(std::span<const uint8_t> bytes, size_t& offset, size_t count) {
    // The first comparison keeps the subtraction in the second from wrapping around. On failure
    // the offset is left unchanged.
    if (offset > bytes.size() || count > bytes.size() - offset) {
        throw std::out_of_range("The data ends too early");
    }
    // This is a view into the source and not a copy, so it is valid only as long as the source is.
    const auto read = bytes.subspan(offset, count);
    offset += count;
    return read;
}

// Each byte is widened to T before it is shifted. As an int, it couldn't be shifted by the up to
// 56 bits that a 64-bit value needs.
template <class T>
T Read(std::span<const uint8_t> bytes, size_t& offset) {
    const auto read = ReadBytes(bytes, offset, sizeof(T));
    T value = 0;
    for (size_t i = 0; i < sizeof(T); i++) value |= static_cast<T>(static_cast<T>(read[i]) << (8 * i));
    return value;
}

// Without the check, the cast would drop the upper bits: a count of 65,536 would be stored as 0,
// and the elements would be read as the values that follow.
void AppendCount(engine::Bytes& bytes, size_t count) {
    if (count > MaxCount) throw std::length_error("Too long to be stored");
    Append(bytes, static_cast<uint16_t>(count));
}

// The range is checked after rounding, so 1.001 still gives 255. A tie goes to the even number:
// 0.5 becomes 127.5 and then 128.
uint8_t ColorByte(float channel) {
    const float value = engine::RoundToEven(channel * 255.0f);
    // The condition is negated so that NaN is refused, too.
    if (!(value >= 0.0f && value <= 255.0f)) throw std::overflow_error("A color channel is out of range");
    return static_cast<uint8_t>(value);
}

std::string DecodeUtf8(std::span<const uint8_t> encoded) {
    // Pure ASCII is valid UTF-8 and can be copied as it is.
    if (std::ranges::all_of(encoded, [](uint8_t byte) { return byte < 0x80; })) {
        return {encoded.begin(), encoded.end()};
    }
    std::string text;
    const int32_t length = static_cast<int32_t>(encoded.size());
    // U8_NEXT_OR_FFFD advances i itself, by at least one byte. An invalid byte such as FF becomes
    // the three bytes EF BF BD, so 22,000 of them would grow to 66,000 and be refused below.
    for (int32_t i = 0; i < length;) {
        UChar32 character;
        U8_NEXT_OR_FFFD(encoded.data(), i, length, character);
        // U8_APPEND_UNSAFE doesn't check for space; U8_MAX_LENGTH is enough for any code point.
        char units[U8_MAX_LENGTH];
        int32_t count = 0;
        U8_APPEND_UNSAFE(units, count, character);
        text.append(units, static_cast<size_t>(count));
    }
    // U+FFFD can be longer than the invalid bytes it replaces. This check keeps every text that was read
    // short enough to be written again.
    if (text.size() > MaxCount) throw std::length_error("A text is too long");
    return text;
}

}  // namespace

// The conversion keeps the bits of negative numbers: -1 is stored as FF FF FF FF, and
// DeserializeInt() turns it back into -1.
void ByteSerializer::SerializeInt(Bytes& bytes, int32_t value) {
    Append(bytes, static_cast<uint32_t>(value));
}

void ByteSerializer::SerializeUInt(Bytes& bytes, uint32_t value) {
    Append(bytes, value);
}

void ByteSerializer::SerializeUshort(Bytes& bytes, uint16_t value) {
    Append(bytes, value);
}

void ByteSerializer::SerializeUlong(Bytes& bytes, uint64_t value) {
    Append(bytes, value);
}

// Stores the bit pattern, so the value isn't rounded and infinities and negative zero are kept.
void ByteSerializer::SerializeFloat(Bytes& bytes, float value) {
    Append(bytes, std::bit_cast<uint32_t>(value));
}

void ByteSerializer::SerializeBool(Bytes& bytes, bool value) {
    bytes.push_back(value ? 1 : 0);
}

void ByteSerializer::SerializeByte(Bytes& bytes, uint8_t value) {
    bytes.push_back(value);
}

void ByteSerializer::SerializeVector2(Bytes& bytes, engine::Vector2 value) {
    SerializeFloat(bytes, value.x);
    SerializeFloat(bytes, value.y);
}

void ByteSerializer::SerializeVector3(Bytes& bytes, engine::Vector3 value) {
    SerializeFloat(bytes, value.x);
    SerializeFloat(bytes, value.y);
    SerializeFloat(bytes, value.z);
}

void ByteSerializer::SerializeQuaternion(Bytes& bytes, engine::Quaternion value) {
    SerializeFloat(bytes, value.x);
    SerializeFloat(bytes, value.y);
    SerializeFloat(bytes, value.z);
    SerializeFloat(bytes, value.w);
}

void ByteSerializer::SerializeColor(Bytes& bytes, engine::Color value) {
    // All three channels are converted before anything is appended, so a refused color leaves
    // `bytes` unchanged.
    SerializeColor32(bytes, {ColorByte(value.r), ColorByte(value.g), ColorByte(value.b)});
}

void ByteSerializer::SerializeColor32(Bytes& bytes, Color32 value) {
    bytes.insert(bytes.end(), {value.r, value.g, value.b});
}

void ByteSerializer::SerializeString(Bytes& bytes, std::string_view value) {
    // The count is in bytes, not characters: "é" is stored as 02 00 C3 A9.
    AppendCount(bytes, value.size());
    bytes.insert(bytes.end(), value.begin(), value.end());
}

void ByteSerializer::SerializeStrings(Bytes& bytes, const std::vector<std::string>& value) {
    AppendCount(bytes, value.size());
    // A string that is too long throws only when its turn comes. By then the count and the strings
    // before it have been appended.
    for (const std::string& text : value) SerializeString(bytes, text);
}

void ByteSerializer::SerializeBoolArray(Bytes& bytes, const std::vector<bool>& value) {
    AppendCount(bytes, value.size());
    for (const bool element : value) SerializeBool(bytes, element);
}

void ByteSerializer::SerializeByteArray(Bytes& bytes, Source value) {
    SerializeInt(bytes, static_cast<int32_t>(value.size()));
    bytes.insert(bytes.end(), value.begin(), value.end());
}

void ByteSerializer::SerializeIntArray(Bytes& bytes, std::span<const int32_t> value) {
    // Two elements take 4 + 2 * 4 = 12 bytes.
    SerializeInt(bytes, static_cast<int32_t>(value.size()));
    for (const int32_t element : value) SerializeInt(bytes, element);
}

int32_t ByteSerializer::DeserializeInt(Source bytes, size_t& offset) {
    return static_cast<int32_t>(Read<uint32_t>(bytes, offset));
}

uint32_t ByteSerializer::DeserializeUInt(Source bytes, size_t& offset) {
    return Read<uint32_t>(bytes, offset);
}

uint16_t ByteSerializer::DeserializeUshort(Source bytes, size_t& offset) {
    return Read<uint16_t>(bytes, offset);
}

uint64_t ByteSerializer::DeserializeUlong(Source bytes, size_t& offset) {
    return Read<uint64_t>(bytes, offset);
}

float ByteSerializer::DeserializeFloat(Source bytes, size_t& offset) {
    return std::bit_cast<float>(Read<uint32_t>(bytes, offset));
}

bool ByteSerializer::DeserializeBool(Source bytes, size_t& offset) {
    // Any byte other than 0 counts as true, though only 0 and 1 are written.
    return DeserializeByte(bytes, offset) != 0;
}

uint8_t ByteSerializer::DeserializeByte(Source bytes, size_t& offset) {
    return ReadBytes(bytes, offset, 1)[0];
}

engine::Vector2 ByteSerializer::DeserializeVector2(Source bytes, size_t& offset) {
    // Read in separate statements, because the order in which function arguments are evaluated
    // isn't fixed, and x comes first in the data.
    const float x = DeserializeFloat(bytes, offset);
    const float y = DeserializeFloat(bytes, offset);
    return {x, y};
}

engine::Vector3 ByteSerializer::DeserializeVector3(Source bytes, size_t& offset) {
    const engine::Vector2 xy = DeserializeVector2(bytes, offset);
    // The braces matter: the elements of a braced list are evaluated from left to right.
    return {xy, DeserializeFloat(bytes, offset)};
}

engine::Quaternion ByteSerializer::DeserializeQuaternion(Source bytes, size_t& offset) {
    const engine::Vector3 xyz = DeserializeVector3(bytes, offset);
    return {xyz.x, xyz.y, xyz.z, DeserializeFloat(bytes, offset)};
}

engine::Color ByteSerializer::DeserializeColor(Source bytes, size_t& offset) {
    const Color32 color = DeserializeColor32(bytes, offset);
    return engine::Color::FromBytes(color.r, color.g, color.b);
}

Color32 ByteSerializer::DeserializeColor32(Source bytes, size_t& offset) {
    const Source channels = ReadBytes(bytes, offset, 3);
    // Alpha isn't in the data and keeps its default of 255.
    return {channels[0], channels[1], channels[2]};
}

std::string ByteSerializer::DeserializeString(Source bytes, size_t& offset) {
    const size_t count = DeserializeUshort(bytes, offset);
    return DecodeUtf8(ReadBytes(bytes, offset, count));
}

std::vector<std::string> ByteSerializer::DeserializeStrings(Source bytes, size_t& offset) {
    std::vector<std::string> value;
    const int count = DeserializeUshort(bytes, offset);
    // Memory grows with the strings that were really read. If the count is too high, the first
    // missing string throws.
    for (int i = 0; i < count; i++) value.push_back(DeserializeString(bytes, offset));
    return value;
}

std::vector<bool> ByteSerializer::DeserializeBoolArray(Source bytes, size_t& offset) {
    const size_t count = DeserializeUshort(bytes, offset);
    const Source elements = ReadBytes(bytes, offset, count);
    return {elements.begin(), elements.end()};
}

ByteSerializer::Bytes ByteSerializer::DeserializeByteArray(Source bytes, size_t& offset) {
    const int32_t count = DeserializeInt(bytes, offset);
    // A negative count gives an empty array, like 0, and only the four bytes of the count are
    // consumed.
    if (count <= 0) return {};
    const Source elements = ReadBytes(bytes, offset, static_cast<size_t>(count));
    return {elements.begin(), elements.end()};
}

std::vector<int32_t> ByteSerializer::DeserializeIntArray(Source bytes, size_t& offset) {
    const int32_t count = DeserializeInt(bytes, offset);
    if (count <= 0) return {};
    // Checks the size of the whole array before memory is reserved for it, so a wrong count throws
    // here. The product is computed as size_t, because four times a large count doesn't fit into
    // 32 bits.
    const Source elements = ReadBytes(bytes, offset, size_t{4} * static_cast<size_t>(count));
    std::vector<int32_t> value(static_cast<size_t>(count));
    // Counts from the start of `elements`; `offset` already points behind the array.
    size_t position = 0;
    for (int32_t& element : value) element = DeserializeInt(elements, position);
    return value;
}
