#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Files.h"

struct AVCodecContext;
struct AVFormatContext;
struct AVFrame;
struct AVPacket;
struct SwsContext;

namespace engine {

// An MP4 or WebM file in memory, whose frames can be drawn one by one. The file comes from a stranger, so
// FFmpeg gets only its bytes, never an address or a path. Open and Draw are slow, and must not run on two
// threads at the same time.
class Video {
  public:
    static constexpr int MaxSide = 4096;
    static constexpr size_t MaxFrames = 100'000;

    // Returns null and sets `error` if not even the first frame can be decoded.
    static std::shared_ptr<Video> Open(const Bytes& file, std::string& error);

    int FrameCount() const { return static_cast<int>(m_Timestamps.size()); }
    // In seconds, like the times below.
    double Length() const { return m_Length; }
    double TimeOf(int frame) const;
    int FrameAt(double seconds) const;

    // Returns the frame on a black background of the given size, in the pixel format of Texture (RGBA, lowest
    // row first). Returns no bytes if the file is damaged or the call was canceled.
    Bytes Draw(int frame, int width, int height, const std::atomic<bool>& isCancelled);

  private:
    struct Release {
        void operator()(AVCodecContext* decoder) const;
        void operator()(AVFrame* picture) const;
        void operator()(AVPacket* packet) const;
        void operator()(SwsContext* scaler) const;
    };
    template <class T>
    using Owned = std::unique_ptr<T, Release>;

    [[nodiscard]] bool ReadPackets(AVFormatContext& file, int stream, size_t maxBytes);
    [[nodiscard]] bool StartDecoder(const AVFormatContext& file, int stream);
    void SeekTo(int64_t timestamp);
    [[nodiscard]] bool DecodeUpTo(int64_t timestamp, const std::atomic<bool>& isCancelled);
    Bytes FitInto(int width, int height);

    std::vector<Owned<AVPacket>> m_Packets;  // in the order in which they are decoded
    std::vector<int64_t> m_Timestamps;       // the packets' times, sorted
    double m_SecondsPerTick = 0.0;
    double m_Length = 0.0;

    Owned<AVCodecContext> m_Decoder;
    Owned<AVFrame> m_Picture;  // the last one decoded
    Owned<SwsContext> m_Scaler;
    size_t m_NextPacket = 0;
};

}  // namespace engine
