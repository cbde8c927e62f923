#pragma once

#include <string>
#include <string_view>

// Builds and checks web addresses.
namespace engine::Url {

// Percent-encodes everything except for ASCII letters, digits and "-._~".
std::string EncodeQueryValue(std::string_view text);
// For one segment of a path. Also encodes "." and "..", which would lead to another folder.
std::string EncodeSegment(std::string_view text);

bool IsWeb(const std::string& url);  // a complete address, with http or https
bool IsEncrypted(const std::string& url);
bool IsLoopback(const std::string& url);
// True if scheme, host and port are the same. Always false if one of them isn't an http or https address.
bool HaveSameOrigin(const std::string& a, const std::string& b);

}  // namespace engine::Url
