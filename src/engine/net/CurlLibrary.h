#pragma once

#include <curl/curl.h>

// clang-format off
#define CURL_FUNCTIONS(F)                                                                               \
    F(curl_easy_cleanup) F(curl_easy_getinfo) F(curl_easy_init) F(curl_easy_setopt)                     \
    F(curl_easy_strerror) F(curl_free) F(curl_global_init) F(curl_multi_add_handle)                     \
    F(curl_multi_info_read) F(curl_multi_init) F(curl_multi_perform) F(curl_multi_poll)                 \
    F(curl_multi_remove_handle) F(curl_slist_append) F(curl_slist_free_all) F(curl_url)                 \
    F(curl_url_cleanup) F(curl_url_get) F(curl_url_set)
// clang-format on

namespace engine {

// libcurl brings some thirty libraries with it. They are loaded for the first address that is looked at, so
// that the game's start doesn't wait for them.
struct CurlLibrary {
    static const CurlLibrary* Get();  // none without them

#define DECLARE(name) decltype(&::name) name = nullptr;
    CURL_FUNCTIONS(DECLARE)
#undef DECLARE
};

inline const CurlLibrary& Curl() {  // for who knows that it is there
    return *CurlLibrary::Get();
}

}  // namespace engine
