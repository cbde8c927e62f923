/*
 * Loads libcurl at runtime and looks up each function listed in CURL_FUNCTIONS. A single missing
 * function counts as a failure, so callers get either a complete table or null.
 */
#include "engine/net/CurlLibrary.h"

#include <dlfcn.h>

#include <optional>

#include "engine/core/Log.h"

namespace engine {
namespace {

std::optional<CurlLibrary> LoadCurl() {
    void* const library = dlopen("libcurl.so.4", RTLD_LAZY);
    if (!library) return std::nullopt;
    CurlLibrary found;
#define FIND(name)                                                              \
    found.name = reinterpret_cast<decltype(found.name)>(dlsym(library, #name)); \
    if (!found.name) return std::nullopt;
    CURL_FUNCTIONS(FIND)
#undef FIND
    if (found.curl_global_init(CURL_GLOBAL_DEFAULT) != CURLE_OK) return std::nullopt;
    return found;
}

}  // namespace

const CurlLibrary* CurlLibrary::Get() {
    // Runs only on the first call. A failure is kept, too, so the warning appears once and loading
    // isn't tried again.
    static const std::optional<CurlLibrary> library = [] {
        const auto loaded = LoadCurl();
        if (!loaded) LogWarning("libcurl can't be loaded, so no address can be reached");
        return loaded;
    }();
    return library ? &*library : nullptr;
}

}  // namespace engine
