#pragma once

#include <string>
#include <string_view>

namespace engine::Url {

// All but ASCII letters, digits and "-._~" is percent-encoded.
std::string EncodeQueryValue(std::string_view text);
// The same, and "." and ".." lead to no other folder.
std::string EncodeSegment(std::string_view text);

bool IsWeb(const std::string& url);  // a whole address, in http or https
bool IsEncrypted(const std::string& url);
bool IsLoopback(const std::string& url);
// Scheme, host and port are the same. False unless both are addresses of the web.
bool HaveSameOrigin(const std::string& a, const std::string& b);

}  // namespace engine::Url
