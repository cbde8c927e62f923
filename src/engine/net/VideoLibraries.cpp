#include "engine/net/VideoLibraries.h"

#include <dlfcn.h>

#include <optional>

namespace engine {
namespace {

// Room for the largest picture. A few bytes of an MP4 can announce millions of frames, whose tables would
// take gigabytes before we see the first.
constexpr size_t LargestBlock = 32 << 20;

std::optional<VideoLibraries> LoadVideoLibraries() {
    // Only the versions whose headers we were built with lay out their records as we read them. The first
    // library brings those of the decoders and the utilities with it.
    void* const libraries[] = {dlopen("libavformat.so." AV_STRINGIFY(LIBAVFORMAT_VERSION_MAJOR), RTLD_LAZY),
                               dlopen("libswscale.so." AV_STRINGIFY(LIBSWSCALE_VERSION_MAJOR), RTLD_LAZY)};
    const auto find = [&]<class Function>(Function& function, const char* name) {
        for (void* library : libraries)
            if (library && !function) function = reinterpret_cast<Function>(dlsym(library, name));
        return function != nullptr;
    };

    VideoLibraries found;
#define FIND(name) \
    if (!find(found.name, #name)) return std::nullopt;
    VIDEO_FUNCTIONS(FIND)
#undef FIND
    found.av_log_set_level(AV_LOG_QUIET);
    found.av_max_alloc(LargestBlock);
    return found;
}

}  // namespace

const VideoLibraries* VideoLibraries::Get() {
    static const std::optional<VideoLibraries> libraries = LoadVideoLibraries();
    return libraries ? &*libraries : nullptr;
}

}  // namespace engine
