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

// The pictures of an MP4 or WebM file, still packed. The file is a stranger's: the video libraries see only
// its bytes, never an address or a path. Opening and drawing are slow, and for one thread at a time.
class Video {
  public:
    static constexpr int LargestSide = 4096;
    static constexpr size_t MostFrames = 100'000;

    // None, and the reason, when not even its first picture can be made.
    static std::shared_ptr<Video> Open(const Bytes& file, std::string& whyNot);

    int FrameCount() const { return static_cast<int>(m_Stamps.size()); }
    double Length() const { return m_Length; }
    double TimeOf(int frame) const;
    int FrameAt(double seconds) const;

    // The frame in the middle of a black picture, as a texture holds it. Empty where the file is damaged.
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

    [[nodiscard]] bool ReadPackets(AVFormatContext& file, int stream, size_t mostBytes);
    [[nodiscard]] bool StartDecoder(const AVFormatContext& file, int stream);
    void SeekTo(int64_t stamp);
    [[nodiscard]] bool DecodeUpTo(int64_t stamp, const std::atomic<bool>& isCancelled);
    Bytes FitInto(int width, int height);

    std::vector<Owned<AVPacket>> m_Packets;  // in the order of decoding
    std::vector<int64_t> m_Stamps;           // their times, in the order of showing
    double m_SecondsPerStamp = 0.0;
    double m_Length = 0.0;

    Owned<AVCodecContext> m_Decoder;
    Owned<AVFrame> m_Picture;  // the last one decoded
    Owned<SwsContext> m_Scaler;
    size_t m_NextPacket = 0;
};

}  // namespace engine
