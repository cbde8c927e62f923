/*
 * Makes random ids, computes and compares MD5 digests, and packs and unpacks gzip data in memory.
 * Both forms of MD5HashFor end in the one for bytes, which feeds blocks of 64 bytes to UpdateMD5
 * and then one or two padded blocks. The zlib functions release their stream before they report a
 * failure of the data by throwing.
 */
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstring>
#include <stdexcept>

#include "engine/core/Limits.h"
#include "foundation/utils/Utils.h"

// The functions of Utils.h for ids, hashes and packed data.

namespace {

// zlib's largest window has 15 bits; adding 16 selects the gzip format.
constexpr int GzipWindow = 15 + 16;

using MD5State = std::array<uint32_t, 4>;

// Mixes 64 bytes into the state, as RFC 1321 describes it.
void UpdateMD5(MD5State& state, const uint8_t* block) {
    // Built once, on the first call. Entry i is the whole part of |sin(i + 1)| times 2 to the
    // power of 32, with the angle in radians.
    static const auto sines = [] {
        std::array<uint32_t, 64> made{};
        for (size_t i = 0; i < made.size(); i++)
            made[i] = static_cast<uint32_t>(std::fabs(std::sin(static_cast<double>(i + 1))) * 0x1p32);
        return made;
    }();
    constexpr int Rotations[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    // Each round visits all 16 words in its own order. Round 1 starts at word 1 and steps by 5: i
    // = 16 gives 81 % 16 = 1, and i = 17 gives 86 % 16 = 6.
    constexpr size_t Firsts[] = {0, 1, 5, 0}, Strides[] = {1, 5, 3, 7};
    uint32_t words[16];
    // MD5 reads its words in little-endian order, so a plain copy fits only a processor with that
    // byte order. Copying also works for blocks at addresses that aren't aligned.
    std::memcpy(words, block, sizeof words);
    auto [a, b, c, d] = state;
    for (size_t i = 0; i < sines.size(); i++) {
        const size_t round = i / 16;
        const uint32_t mixed = round == 0   ? (b & c) | (~b & d)
                               : round == 1 ? (b & d) | (c & ~d)
                               : round == 2 ? b ^ c ^ d
                                            : c ^ (b | ~d);
        // Must be computed before the four values move on, because it uses the old `a`, which the
        // next line overwrites.
        const uint32_t sum = a + mixed + sines[i] + words[(Firsts[round] + i * Strides[round]) % 16];
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, Rotations[round][i % 4]);
    }
    state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d};
}

char LowerCase(char c) {
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 'a' - 'A') : c;
}

}  // namespace

namespace Utils {

std::string GenerateUniqueId() {
    unsigned char bytes[16];
    if (getentropy(bytes, sizeof bytes) != 0) throw std::runtime_error("no random numbers on this system");
    // Base64 without its signs that aren't letters or digits.
    constexpr std::string_view Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    std::string id;
    // Takes 6 bits at a time, so 128 bits give 22 steps. A step may span two bytes: at bit 6 it
    // joins the last 2 bits of byte 0 to the first 4 of byte 1. The last step, at bit 126, has
    // only 2 bits left and fills up with zeros.
    for (size_t bit = 0; bit < 8 * sizeof bytes; bit += 6) {
        const size_t next = bit / 8 + 1;
        const int pair = bytes[bit / 8] << 8 | (next < sizeof bytes ? bytes[next] : 0);
        const auto digit = static_cast<size_t>(pair >> (10 - bit % 8) & 63);
        // The values 62 and 63 have no digit and are dropped, so the length of an id varies.
        if (digit < Digits.size()) id += Digits[digit];
    }
    return id;
}

std::string MD5HashFor(std::span<const uint8_t> data) {
    MD5State state{0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    const size_t rest = data.size() % 64;
    for (size_t i = 0; i < data.size() - rest; i += 64) UpdateMD5(state, &data[i]);
    // After the data come a single bit, zeros up to a whole block, and in its last 8 bytes the number of
    // bits.
    std::array<uint8_t, 128> end{};
    std::copy(data.end() - rest, data.end(), end.begin());
    end[rest] = 0x80;
    // The end mark and the length need 9 bytes. With 55 bytes left over they just fill one block,
    // 55 + 1 + 8 = 64; with 56 a second block is needed.
    const size_t size = rest < 56 ? 64 : 128;
    const uint64_t bits = 8 * static_cast<uint64_t>(data.size());
    std::memcpy(&end[size - sizeof bits], &bits, sizeof bits);
    for (size_t i = 0; i < size; i += 64) UpdateMD5(state, &end[i]);

    std::string text;
    for (const uint8_t byte : std::bit_cast<std::array<uint8_t, 16>>(state)) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

// Other programs hash the UTF-16 form of the text with "?" for each unit outside ASCII. A character of four
// UTF-8 bytes has two such units.
std::string MD5HashFor(std::string_view text) {
    Bytes ascii;
    for (const char c : text) {
        const auto byte = static_cast<uint8_t>(c);
        const bool isContinuation = byte >= 0x80 && byte < 0xC0;
        // The first byte of a character has already stood for all of it. So "é", with two bytes,
        // adds one "?", and an emoji with four bytes adds two.
        if (isContinuation) continue;
        ascii.push_back(byte < 0x80 ? byte : '?');
        if (byte >= 0xF0) ascii.push_back('?');
    }
    return MD5HashFor(ascii);
}

bool MD5HashesMatch(std::string_view a, std::string_view b) {
    // With both ends given, texts of different lengths never match, so a shortened hash fails.
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](char c, char d) { return LowerCase(c) == LowerCase(d); });
}

bool VerifyMD5Hash(std::span<const uint8_t> data, std::string_view hash) {
    return MD5HashesMatch(MD5HashFor(data), hash);
}

Bytes ZipPayload(std::span<const uint8_t> payload) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GzipWindow, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("gzip: no memory");
    // deflateBound gives the largest size that the packed data can have, so a single call of
    // deflate with Z_FINISH is enough. It needs the initialized stream, since the bound depends on
    // the settings.
    Bytes packed(deflateBound(&stream, payload.size()));
    stream.next_in = const_cast<Bytef*>(payload.data());
    stream.avail_in = static_cast<uInt>(payload.size());
    stream.next_out = packed.data();
    stream.avail_out = static_cast<uInt>(packed.size());
    const int result = deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    if (result != Z_STREAM_END) throw std::runtime_error("gzip: packing failed");
    return packed;
}

Bytes UnZipPayload(std::span<const uint8_t> compressed) {
    return UnZipPayload(compressed, engine::Limits::unpackedBytes);
}

Bytes UnZipPayload(std::span<const uint8_t> compressed, size_t maxBytes) {
    z_stream stream{};
    if (inflateInit2(&stream, GzipWindow) != Z_OK) throw std::runtime_error("gzip: no memory");
    stream.next_in = const_cast<Bytef*>(compressed.data());
    stream.avail_in = static_cast<uInt>(compressed.size());
    Bytes unpacked;
    int result = Z_OK;
    // Checks the size after each block of 64 KiB, so a small input that unpacks to a huge output
    // holds at most one block more than the limit. Input that is cut short makes inflate return
    // Z_BUF_ERROR once it gets no further, which ends the loop and throws below.
    while (result == Z_OK && unpacked.size() <= maxBytes) {
        uint8_t block[65536];
        stream.next_out = block;
        stream.avail_out = sizeof block;
        result = inflate(&stream, Z_NO_FLUSH);
        // next_out points just behind the last byte written, so a block that is only partly filled
        // adds no stale bytes.
        unpacked.insert(unpacked.end(), block, stream.next_out);
    }
    inflateEnd(&stream);
    if (result != Z_STREAM_END || unpacked.size() > maxBytes) throw std::runtime_error("gzip: invalid data");
    return unpacked;
}

}  // namespace Utils
