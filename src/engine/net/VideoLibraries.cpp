#include "engine/net/VideoLibraries.h"

#include <dlfcn.h>

#include <optional>

namespace engine {
namespace {

// The largest block of memory that FFmpeg may allocate, which is enough for the largest frame. A few bytes of
// an MP4 file can announce millions of frames, whose tables would take gigabytes.
constexpr size_t MaxBlockBytes = 32 << 20;

std::optional<VideoLibraries> LoadVideoLibraries() {
    // FFmpeg's structs differ between major versions, so only the versions that the game was built with are
    // loaded. libavformat also loads libavcodec and libavutil.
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
    found.av_max_alloc(MaxBlockBytes);
    return found;
}

}  // namespace

const VideoLibraries* VideoLibraries::Get() {
    static const std::optional<VideoLibraries> libraries = LoadVideoLibraries();
    return libraries ? &*libraries : nullptr;
}

}  // namespace engine
