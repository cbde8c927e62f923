#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Files.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"

// A color with a byte for each channel.
struct Color32 {
    uint8_t r = 0;
    uint8_t g = 0;
    uint8_t b = 0;
    uint8_t a = 255;
};

// The encoding of every saved record: little-endian values back to back, without tags or padding. The
// Serialize functions append to `bytes`. The Deserialize functions take the whole file and advance `offset`;
// they throw std::out_of_range when the file ends too early, and the caller then gives up the whole record.
class ByteSerializer {
  public:
    using Bytes = engine::Bytes;
    using Source = std::span<const uint8_t>;

    static void SerializeInt(Bytes& bytes, int32_t value);
    static void SerializeUInt(Bytes& bytes, uint32_t value);
    static void SerializeUshort(Bytes& bytes, uint16_t value);
    static void SerializeUlong(Bytes& bytes, uint64_t value);
    static void SerializeFloat(Bytes& bytes, float value);
    static void SerializeBool(Bytes& bytes, bool value);
    static void SerializeByte(Bytes& bytes, uint8_t value);
    static void SerializeVector2(Bytes& bytes, engine::Vector2 value);
    static void SerializeVector3(Bytes& bytes, engine::Vector3 value);
    static void SerializeQuaternion(Bytes& bytes, engine::Quaternion value);
    // SerializeColor and SerializeColor32 store red, green and blue in a byte each. Alpha is lost: it is read
    // back as opaque. SerializeColor throws std::overflow_error when a channel lies outside 0 to 1.
    static void SerializeColor(Bytes& bytes, engine::Color value);
    static void SerializeColor32(Bytes& bytes, Color32 value);
    // SerializeString, SerializeStrings and SerializeBoolArray store the length in 16 bits, and throw
    // std::length_error above 65,535. The other two arrays store it in 32 bits.
    static void SerializeString(Bytes& bytes, std::string_view value);
    static void SerializeStrings(Bytes& bytes, const std::vector<std::string>& value);
    static void SerializeBoolArray(Bytes& bytes, const std::vector<bool>& value);
    static void SerializeByteArray(Bytes& bytes, Source value);
    static void SerializeIntArray(Bytes& bytes, std::span<const int32_t> value);

    static int32_t DeserializeInt(Source bytes, size_t& offset);
    static uint32_t DeserializeUInt(Source bytes, size_t& offset);
    static uint16_t DeserializeUshort(Source bytes, size_t& offset);
    static uint64_t DeserializeUlong(Source bytes, size_t& offset);
    static float DeserializeFloat(Source bytes, size_t& offset);
    static bool DeserializeBool(Source bytes, size_t& offset);
    static uint8_t DeserializeByte(Source bytes, size_t& offset);
    static engine::Vector2 DeserializeVector2(Source bytes, size_t& offset);
    static engine::Vector3 DeserializeVector3(Source bytes, size_t& offset);
    static engine::Quaternion DeserializeQuaternion(Source bytes, size_t& offset);
    static engine::Color DeserializeColor(Source bytes, size_t& offset);
    static Color32 DeserializeColor32(Source bytes, size_t& offset);
    // Invalid UTF-8 is replaced by U+FFFD.
    static std::string DeserializeString(Source bytes, size_t& offset);
    static std::vector<std::string> DeserializeStrings(Source bytes, size_t& offset);
    static std::vector<bool> DeserializeBoolArray(Source bytes, size_t& offset);
    static Bytes DeserializeByteArray(Source bytes, size_t& offset);
    static std::vector<int32_t> DeserializeIntArray(Source bytes, size_t& offset);
};
