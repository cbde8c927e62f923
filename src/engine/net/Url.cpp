/*
 * Percent-encodes text for use in addresses, and answers questions about an address after libcurl
 * has split it. The checks all go through OriginOf, which yields scheme, host and port in lower
 * case, or nothing for text that isn't a complete http or https address, so that they return false
 * for it. No parsed address is kept: each call parses its text anew.
 */
#include "engine/net/Url.h"

#include "engine/net/CurlLibrary.h"

#include <memory>
#include <optional>

namespace engine::Url {
namespace {

struct Origin {
    std::string scheme, host, port;
    bool operator==(const Origin&) const = default;
};

std::string LowerCasePart(CURLU* url, CURLUPart part) {
    char* found = nullptr;
    if (Curl().curl_url_get(url, part, &found, CURLU_DEFAULT_PORT) != CURLUE_OK) return {};
    std::string text = found;
    Curl().curl_free(found);
    for (char& letter : text)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    return text;
}

// Parses the address with libcurl, which will also send the request. Otherwise an address could look like one
// host here and lead to another one.
std::optional<Origin> OriginOf(const std::string& url) {
    // Without a colon there is no scheme, and libcurl needn't be loaded for such a text.
    if (url.find(':') == url.npos || url.find('\0') != url.npos || !CurlLibrary::Get()) return std::nullopt;
    const std::unique_ptr<CURLU, void (*)(CURLU*)> parts(Curl().curl_url(), Curl().curl_url_cleanup);
    if (!parts || Curl().curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK)
        return std::nullopt;
    Origin origin{LowerCasePart(parts.get(), CURLUPART_SCHEME), LowerCasePart(parts.get(), CURLUPART_HOST),
                  LowerCasePart(parts.get(), CURLUPART_PORT)};
    if (origin.scheme != "http" && origin.scheme != "https") return std::nullopt;
    return origin;
}

bool IsUnreserved(char c) {
    const bool isLetter = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
    return isLetter || (c >= '0' && c <= '9') || c == '-' || c == '.' || c == '_' || c == '~';
}

}  // namespace

std::string EncodeQueryValue(std::string_view text) {
    constexpr const char* Digits = "0123456789ABCDEF";
    std::string encoded;
    for (const char c : text) {
        // A char can be negative, which would make the index below negative. As unsigned, the byte
        // 0xE9 gives 14 and 9, thus "%E9".
        const auto byte = static_cast<unsigned char>(c);
        if (IsUnreserved(c))
            encoded += c;
        else
            encoded += {'%', Digits[byte >> 4], Digits[byte & 15]};
    }
    return encoded;
}

std::string EncodeSegment(std::string_view text) {
    // Dots are unreserved, so EncodeQueryValue would leave these two texts as they are.
    if (text == ".") return "%2E";
    if (text == "..") return "%2E%2E";
    return EncodeQueryValue(text);
}

bool IsWeb(const std::string& url) {
    return OriginOf(url).has_value();
}

bool IsEncrypted(const std::string& url) {
    const auto origin = OriginOf(url);
    return origin && origin->scheme == "https";
}

bool IsLoopback(const std::string& url) {
    const auto origin = OriginOf(url);
    return origin && (origin->host == "127.0.0.1" || origin->host == "[::1]" || origin->host == "localhost");
}

bool HaveSameOrigin(const std::string& a, const std::string& b) {
    const auto origin = OriginOf(a);
    // Two invalid addresses would compare as equal, since both are nullopt. The first check
    // prevents that.
    return origin && origin == OriginOf(b);
}

}  // namespace engine::Url
