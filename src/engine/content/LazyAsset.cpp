/*
 * Turns the name of a content file into a pointer that stays valid.
 */
#include "engine/content/LazyAsset.h"

#include <set>

#include "engine/core/Files.h"

namespace engine {

const std::string* FindContentName(std::string_view name) {
    static std::set<std::string, std::less<>> found;
    const auto known = found.find(name);
    if (known != found.end()) return &*known;
    // Missing files aren't remembered, so they are checked again.
    return FileExists(ContentPath(std::string(name) + ".json")) ? &*found.emplace(name).first : nullptr;
}

}  // namespace engine
