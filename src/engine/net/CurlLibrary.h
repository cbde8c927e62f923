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

// Pointers to libcurl's functions. The library is loaded when the first web address is used, because it needs
// some thirty other libraries, which would delay the start of the game.
struct CurlLibrary {
    static const CurlLibrary* Get();  // null if libcurl isn't installed

#define DECLARE(name) decltype(&::name) name = nullptr;
    CURL_FUNCTIONS(DECLARE)
#undef DECLARE
};

inline const CurlLibrary& Curl() {  // only valid if CurlLibrary::Get() isn't null
    return *CurlLibrary::Get();
}

}  // namespace engine
