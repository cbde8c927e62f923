#pragma once

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

// Calls the macro F with the name of each FFmpeg function that the game uses.
// clang-format off
#define VIDEO_FUNCTIONS(F)                                                                              \
    F(av_log_set_level) F(av_max_alloc) F(av_malloc) F(av_free)                                         \
    F(av_frame_alloc) F(av_frame_free) F(av_frame_unref)                                                \
    F(av_packet_alloc) F(av_packet_free) F(avio_alloc_context) F(avio_context_free)                     \
    F(av_find_input_format) F(avformat_alloc_context) F(avformat_open_input) F(avformat_close_input)    \
    F(av_read_frame) F(avcodec_find_decoder) F(avcodec_alloc_context3) F(avcodec_parameters_to_context) \
    F(avcodec_open2) F(avcodec_free_context) F(avcodec_send_packet) F(avcodec_receive_frame)            \
    F(avcodec_flush_buffers) F(sws_getCachedContext) F(sws_scale) F(sws_freeContext)                    \
    F(sws_getCoefficients) F(sws_setColorspaceDetails)
// clang-format on

namespace engine {

// Pointers to FFmpeg's functions. The libraries are loaded when the first video is opened, because they need
// more than a hundred others, which would delay the start of the game. Without them the game runs, but plays
// no videos.
struct VideoLibraries {
    static const VideoLibraries* Get();  // null if FFmpeg isn't installed

#define DECLARE(name) decltype(&::name) name = nullptr;
    VIDEO_FUNCTIONS(DECLARE)
#undef DECLARE
};

}  // namespace engine
