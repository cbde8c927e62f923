#include <openssl/evp.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <stdexcept>

#include "engine/core/Limits.h"
#include "foundation/utils/Utils.h"

// The functions of Utils.h for ids, hashes and packed data.

namespace {

// zlib's largest window has 15 bits; adding 16 selects the gzip format.
constexpr int GzipWindow = 15 + 16;

char LowerCase(char c) {
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 'a' - 'A') : c;
}

}  // namespace

namespace Utils {

std::string GenerateUniqueId() {
    unsigned char bytes[16];
    if (getentropy(bytes, sizeof bytes) != 0) throw std::runtime_error("no random numbers on this system");
    unsigned char text[25];  // 24 characters for 16 bytes, and a zero at the end
    const int length = EVP_EncodeBlock(text, bytes, sizeof bytes);
    std::string id(text, text + length);
    std::erase_if(id, [](char c) { return c == '/' || c == '+' || c == '='; });
    return id;
}

std::string MD5HashFor(std::span<const uint8_t> data) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    if (!EVP_Digest(data.data(), data.size(), digest, &size, EVP_md5(), nullptr))
        throw std::runtime_error("no MD5 on this system");
    std::string text;
    for (unsigned int i = 0; i < size; ++i) {
        text += "0123456789abcdef"[digest[i] >> 4];
        text += "0123456789abcdef"[digest[i] & 15];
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
        if (isContinuation) continue;
        ascii.push_back(byte < 0x80 ? byte : '?');
        if (byte >= 0xF0) ascii.push_back('?');
    }
    return MD5HashFor(ascii);
}

bool MD5HashesMatch(std::string_view a, std::string_view b) {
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

Bytes UnZipPayload(std::span<const uint8_t> compressed, size_t mostBytes) {
    z_stream stream{};
    if (inflateInit2(&stream, GzipWindow) != Z_OK) throw std::runtime_error("gzip: no memory");
    stream.next_in = const_cast<Bytef*>(compressed.data());
    stream.avail_in = static_cast<uInt>(compressed.size());
    Bytes unpacked;
    int result = Z_OK;
    while (result == Z_OK && unpacked.size() <= mostBytes) {
        uint8_t block[65536];
        stream.next_out = block;
        stream.avail_out = sizeof block;
        result = inflate(&stream, Z_NO_FLUSH);
        unpacked.insert(unpacked.end(), block, stream.next_out);
    }
    inflateEnd(&stream);
    if (result != Z_STREAM_END || unpacked.size() > mostBytes) throw std::runtime_error("gzip: invalid data");
    return unpacked;
}

}  // namespace Utils
