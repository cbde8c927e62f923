/*
 * Checks the binary form of values: the exact bytes, the way back, and what becomes of broken
 * input. Writers append to a list of bytes; readers take such a list and an offset, which they
 * move past what they have read. Nothing in the bytes tells the kind of a value, so the reads have
 * to come in the order of the writes.
 */
#include "foundation/ByteSerializer.h"

#include <gtest/gtest.h>

#include <bit>
#include <limits>
#include <stdexcept>

using Bytes = engine::Bytes;

// Players have files in this format, so it must not change.
TEST(ByteSerializer, WritesTheStoredFormAndReadsItBack) {
    Bytes bytes;
    ByteSerializer::SerializeInt(bytes, 26);
    ByteSerializer::SerializeString(bytes, "ab");
    ByteSerializer::SerializeBool(bytes, true);
    ByteSerializer::SerializeVector3(bytes, {1.0f, -2.0f, 0.5f});
    ByteSerializer::SerializeColor(bytes, {0.5f, 0.7f, 0.1f, 0.25f});
    // Numbers start with their lowest byte, and a string with two bytes for its length. A color
    // channel takes one byte, and halves go to the even number: 127.5, 178.5 and 25.5 become 128,
    // 178 and 26. Alpha isn't stored, so there are 4 + 4 + 1 + 12 + 3 = 24 bytes.
    EXPECT_EQ(bytes, (Bytes{0x1A, 0, 0, 0, 2,    0, 'a', 'b', 1,    0,    0,    0x80,
                            0x3F, 0, 0, 0, 0xC0, 0, 0,   0,   0x3F, 0x80, 0xB2, 0x1A}));

    size_t offset = 0;
    EXPECT_EQ(ByteSerializer::DeserializeInt(bytes, offset), 26);
    EXPECT_EQ(ByteSerializer::DeserializeString(bytes, offset), "ab");
    EXPECT_TRUE(ByteSerializer::DeserializeBool(bytes, offset));
    EXPECT_EQ(ByteSerializer::DeserializeVector3(bytes, offset), engine::Vector3(1.0f, -2.0f, 0.5f));
    EXPECT_EQ(ByteSerializer::DeserializeColor(bytes, offset), engine::Color::FromBytes(128, 178, 26));
    EXPECT_EQ(offset, 24u);
}

TEST(ByteSerializer, EveryKindPassesThroughUnchanged) {
    // A NaN with a payload, to see that all bits are kept.
    const uint32_t payload = 0xFFC12345;
    // 65535 is the greatest length that fits into two bytes.
    const std::vector<std::string> texts = {"", "é", std::string(65535, 'x')};
    const std::vector<bool> flags = {true, false, true};
    const std::vector<int32_t> numbers = {-1, std::numeric_limits<int32_t>::min()};
    Bytes bytes;
    ByteSerializer::SerializeFloat(bytes, std::bit_cast<float>(payload));
    ByteSerializer::SerializeUInt(bytes, 0xFEDCBA98);
    ByteSerializer::SerializeUlong(bytes, 0xFEDCBA9876543210);
    ByteSerializer::SerializeStrings(bytes, texts);
    ByteSerializer::SerializeBoolArray(bytes, flags);
    ByteSerializer::SerializeByteArray(bytes, Bytes{7, 8});
    ByteSerializer::SerializeIntArray(bytes, numbers);
    ByteSerializer::SerializeQuaternion(bytes, {0.1f, 0.2f, 0.3f, -0.9f});
    ByteSerializer::SerializeColor32(bytes, {1, 2, 3, 4});

    size_t offset = 0;
    // Compares the bits, as a NaN isn't even equal to itself.
    EXPECT_EQ(std::bit_cast<uint32_t>(ByteSerializer::DeserializeFloat(bytes, offset)), payload);
    EXPECT_EQ(ByteSerializer::DeserializeUInt(bytes, offset), 0xFEDCBA98);
    EXPECT_EQ(ByteSerializer::DeserializeUlong(bytes, offset), 0xFEDCBA9876543210);
    EXPECT_EQ(ByteSerializer::DeserializeStrings(bytes, offset), texts);
    EXPECT_EQ(ByteSerializer::DeserializeBoolArray(bytes, offset), flags);
    EXPECT_EQ(ByteSerializer::DeserializeByteArray(bytes, offset), (Bytes{7, 8}));
    EXPECT_EQ(ByteSerializer::DeserializeIntArray(bytes, offset), numbers);
    EXPECT_EQ(ByteSerializer::DeserializeQuaternion(bytes, offset).w, -0.9f);
    EXPECT_EQ(ByteSerializer::DeserializeColor32(bytes, offset).b, 3);
    EXPECT_EQ(offset, bytes.size());
}

TEST(ByteSerializer, BrokenInputIsRefusedOrMadeHarmless) {
    size_t offset = 0;
    const auto read = [&](auto reader, const Bytes& bytes) {
        offset = 0;
        return reader(bytes, offset);
    };
    // A count of 2147483647 with ten bytes behind it. It has to be refused as out of range, not by
    // a failed attempt to get that much memory.
    const Bytes hugeCount = {0xFF, 0xFF, 0xFF, 0x7F, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0};
    EXPECT_THROW(read(ByteSerializer::DeserializeByteArray, hugeCount), std::out_of_range);
    EXPECT_THROW(read(ByteSerializer::DeserializeIntArray, hugeCount), std::out_of_range);
    EXPECT_THROW(read(ByteSerializer::DeserializeStrings, {0xFF, 0xFF, 0, 0}), std::out_of_range);
    EXPECT_THROW(read(ByteSerializer::DeserializeString, {3, 0, 'a', 'b'}), std::out_of_range);
    EXPECT_THROW(read(ByteSerializer::DeserializeInt, {1, 2, 3}), std::out_of_range);
    // A count of -1 gives an empty list. The reader stops behind the count and leaves the last
    // byte alone.
    EXPECT_TRUE(read(ByteSerializer::DeserializeIntArray, {0xFF, 0xFF, 0xFF, 0xFF, 1}).empty());
    EXPECT_EQ(offset, 4u);
    EXPECT_TRUE(read(ByteSerializer::DeserializeBool, {2}));
    // 0xC3 starts a character of two bytes, but 'b' can't be the second one. Just the broken byte
    // is replaced, and 'b' is kept.
    EXPECT_EQ(read(ByteSerializer::DeserializeString, {4, 0, 'a', 0xC3, 'b', 0xFF}), "a\uFFFDb\uFFFD");
}

TEST(ByteSerializer, RefusesWhatHasNoStoredForm) {
    Bytes bytes;
    for (const float channel : {-0.01f, 1.002f, std::numeric_limits<float>::quiet_NaN()}) {
        EXPECT_THROW(ByteSerializer::SerializeColor(bytes, {0.0f, channel, 0.0f}), std::overflow_error);
    }
    // What counts is the rounded value: -0.001 * 255 is about -0.26 and becomes 0, while 1.002 *
    // 255 would become 256. The three bytes below also show that the refused colors have left
    // nothing behind.
    ByteSerializer::SerializeColor(bytes, {-0.001f, 0.3f, 0.9f});
    EXPECT_EQ(bytes, (Bytes{0, 76, 230}));
    EXPECT_THROW(ByteSerializer::SerializeString(bytes, std::string(65536, 'x')), std::length_error);
    EXPECT_THROW(ByteSerializer::SerializeBoolArray(bytes, std::vector<bool>(65536)), std::length_error);
}
