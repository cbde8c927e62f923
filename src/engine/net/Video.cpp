#include "engine/net/Video.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/net/VideoLibraries.h"

namespace engine {
namespace {

constexpr double MaxVideoSeconds = 24 * 3600.0;
constexpr int MaxStreams = 4;                       // each stream allocates tables of its own
constexpr int64_t MaxTimestamp = int64_t{1} << 61;  // so that the difference of two stamps can't overflow

const VideoLibraries& Av() {
    return *VideoLibraries::Get();
}

// Lets FFmpeg read a file from memory, as MP4 or WebM. No other formats are tried, because some of them can
// refer to further files, which FFmpeg would then read.
class Container {
  public:
    explicit Container(const Bytes& bytes) : m_Bytes(bytes) {
        constexpr int BufferSize = 32 * 1024;
        auto* buffer = static_cast<unsigned char*>(Av().av_malloc(BufferSize));
        m_Reader = Av().avio_alloc_context(buffer, BufferSize, 0, this, Read, nullptr, Seek);
        m_File = Av().avformat_alloc_context();
        m_File->pb = m_Reader;
        m_File->max_streams = MaxStreams;
        const bool isWebm = bytes.size() >= 4 && std::memcmp(bytes.data(), "\x1A\x45\xDF\xA3", 4) == 0;
        Av().avformat_open_input(&m_File, nullptr, Av().av_find_input_format(isWebm ? "webm" : "mp4"),
                                 nullptr);
    }
    ~Container() {
        Av().avformat_close_input(&m_File);
        Av().av_free(m_Reader->buffer);
        Av().avio_context_free(&m_Reader);
    }
    Container(const Container&) = delete;
    Container& operator=(const Container&) = delete;

    AVFormatContext& File() const { return *m_File; }

    // Returns the index of the first video stream in a common web format, or -1 if there is none.
    int FindVideoStream() const {
        constexpr AVCodecID Known[] = {AV_CODEC_ID_H264, AV_CODEC_ID_HEVC, AV_CODEC_ID_MPEG4,
                                       AV_CODEC_ID_VP8,  AV_CODEC_ID_VP9,  AV_CODEC_ID_AV1};
        for (unsigned i = 0; m_File && i < m_File->nb_streams; i++)
            if (std::ranges::count(Known, m_File->streams[i]->codecpar->codec_id)) return static_cast<int>(i);
        return -1;
    }

  private:
    static int Read(void* opaque, uint8_t* target, int wanted) {
        Container& self = *static_cast<Container*>(opaque);
        const size_t count = std::min(static_cast<size_t>(wanted), self.m_Bytes.size() - self.m_Position);
        if (count == 0) return AVERROR_EOF;
        std::memcpy(target, self.m_Bytes.data() + self.m_Position, count);
        self.m_Position += count;
        return static_cast<int>(count);
    }

    static int64_t Seek(void* opaque, int64_t position, int whence) {
        Container& self = *static_cast<Container*>(opaque);
        const auto size = static_cast<int64_t>(self.m_Bytes.size());
        if (whence == AVSEEK_SIZE) return size;
        if (whence != SEEK_SET || position < 0 || position > size) return -1;
        self.m_Position = static_cast<size_t>(position);
        return position;
    }

    const Bytes& m_Bytes;
    size_t m_Position = 0;
    AVIOContext* m_Reader = nullptr;
    AVFormatContext* m_File = nullptr;  // null if the bytes aren't an MP4 or WebM file
};

// By default, the scaler assumes the color space of small videos. Large ones mostly use another, which is
// stored with each picture.
void UseColorsOf(const AVFrame& picture, SwsContext& scaler) {
    constexpr int Unchanged = 1 << 16;  // 1.0 in fixed point, for contrast and saturation
    const int* colors = Av().sws_getCoefficients(picture.colorspace);
    Av().sws_setColorspaceDetails(&scaler, colors, picture.color_range == AVCOL_RANGE_JPEG, colors, 1, 0,
                                  Unchanged, Unchanged);
}

}  // namespace

void Video::Release::operator()(AVCodecContext* decoder) const {
    Av().avcodec_free_context(&decoder);
}

void Video::Release::operator()(AVFrame* picture) const {
    Av().av_frame_free(&picture);
}

void Video::Release::operator()(AVPacket* packet) const {
    Av().av_packet_free(&packet);
}

void Video::Release::operator()(SwsContext* scaler) const {
    Av().sws_freeContext(scaler);
}

std::shared_ptr<Video> Video::Open(const Bytes& file, std::string& error) {
    const auto fail = [&](const char* reason) {
        error = reason;
        return nullptr;
    };
    if (!VideoLibraries::Get()) return fail("FFmpeg's libraries are not installed");
    const Container container(file);
    const int stream = container.FindVideoStream();
    if (stream < 0) return fail("it is no MP4 or WebM video");

    auto video = std::make_shared<Video>();
    if (!video->ReadPackets(container.File(), stream, file.size())) return fail("it is empty or too long");
    if (!video->StartDecoder(container.File(), stream) ||
        !video->DecodeUpTo(video->m_Timestamps.front(), false))
        return fail("its pictures are damaged or too large");
    return video;
}

// Reads all packets of one stream. A truncated file is read up to its end. The tables of a malicious file can
// refer to the same bytes many times, so the packets together may not exceed `maxBytes`.
bool Video::ReadPackets(AVFormatContext& file, int stream, size_t maxBytes) {
    for (unsigned i = 0; i < file.nb_streams; i++)
        if (static_cast<int>(i) != stream) file.streams[i]->discard = AVDISCARD_ALL;

    size_t bytes = 0;
    for (size_t count = 0;; count++) {
        Owned<AVPacket> packet(Av().av_packet_alloc());
        if (Av().av_read_frame(&file, packet.get()) < 0) break;
        bytes += static_cast<size_t>(packet->size);
        if (bytes > maxBytes || count == MaxFrames) return false;
        if (packet->stream_index != stream || packet->pts < -MaxTimestamp || packet->pts > MaxTimestamp)
            continue;
        m_Timestamps.push_back(packet->pts);
        m_Packets.push_back(std::move(packet));
    }
    if (m_Timestamps.empty()) return false;

    std::ranges::sort(m_Timestamps);
    m_SecondsPerTick = av_q2d(file.streams[stream]->time_base);
    const int last = FrameCount() - 1;
    // The last frame is shown as long as the others on average.
    const double averageFrame = TimeOf(last) > 0.0 ? TimeOf(last) / last : 1.0 / 30.0;
    m_Length = TimeOf(last) + averageFrame;
    return m_SecondsPerTick > 0.0 && m_Length <= MaxVideoSeconds;
}

bool Video::StartDecoder(const AVFormatContext& file, int stream) {
    const AVCodecParameters* parameters = file.streams[stream]->codecpar;
    const AVCodec* codec = Av().avcodec_find_decoder(parameters->codec_id);
    if (!codec) return false;
    m_Picture.reset(Av().av_frame_alloc());
    m_Decoder.reset(Av().avcodec_alloc_context3(codec));
    // The largest picture of 16:9.
    m_Decoder->max_pixels = int64_t{MaxSide} * MaxSide * 9 / 16;
    return Av().avcodec_parameters_to_context(m_Decoder.get(), parameters) >= 0 &&
           Av().avcodec_open2(m_Decoder.get(), codec, nullptr) >= 0;
}

double Video::TimeOf(int frame) const {
    return static_cast<double>(m_Timestamps[std::clamp(frame, 0, FrameCount() - 1)] - m_Timestamps.front()) *
           m_SecondsPerTick;
}

int Video::FrameAt(double seconds) const {
    const auto later = std::ranges::partition_point(m_Timestamps, [&](int64_t timestamp) {
        return static_cast<double>(timestamp - m_Timestamps.front()) * m_SecondsPerTick <= seconds;
    });
    return std::max(static_cast<int>(later - m_Timestamps.begin()) - 1, 0);
}

Bytes Video::Draw(int frame, int width, int height, const std::atomic<bool>& isCancelled) {
    const int64_t timestamp = m_Timestamps[std::clamp(frame, 0, FrameCount() - 1)];
    SeekTo(timestamp);
    return DecodeUpTo(timestamp, isCancelled) ? FitInto(width, height) : Bytes();
}

// Prepares the decoder for the frame at `timestamp`. Decoding can only start at a key frame. If there is none
// between the current frame and `timestamp`, the decoder simply continues.
void Video::SeekTo(int64_t timestamp) {
    size_t key = 0;
    for (size_t i = 0; i < m_Packets.size(); i++)
        if ((m_Packets[i]->flags & AV_PKT_FLAG_KEY) && m_Packets[i]->pts <= timestamp) key = i;
    if (m_Picture->data[0] && m_Picture->pts <= timestamp && key <= m_NextPacket) return;
    Av().avcodec_flush_buffers(m_Decoder.get());
    Av().av_frame_unref(m_Picture.get());
    m_NextPacket = key;
}

bool Video::DecodeUpTo(int64_t timestamp, const std::atomic<bool>& isCancelled) {
    while (!m_Picture->data[0] || m_Picture->pts < timestamp) {
        if (isCancelled) return false;
        if (Av().avcodec_receive_frame(m_Decoder.get(), m_Picture.get()) >= 0) continue;
        if (m_NextPacket > m_Packets.size()) return false;
        // A null packet after the last one makes the decoder return the frames that it still holds back.
        const AVPacket* packet = m_NextPacket < m_Packets.size() ? m_Packets[m_NextPacket].get() : nullptr;
        Av().avcodec_send_packet(m_Decoder.get(), packet);
        m_NextPacket++;
    }
    return m_Picture->width <= MaxSide && m_Picture->height <= MaxSide;
}

Bytes Video::FitInto(int width, int height) {
    const AVFrame& picture = *m_Picture;
    const double scale = std::min(1.0 * width / picture.width, 1.0 * height / picture.height);
    const int columns = std::clamp(static_cast<int>(std::lround(picture.width * scale)), 1, width);
    const int rows = std::clamp(static_cast<int>(std::lround(picture.height * scale)), 1, height);
    m_Scaler.reset(Av().sws_getCachedContext(m_Scaler.release(), picture.width, picture.height,
                                             static_cast<AVPixelFormat>(picture.format), columns, rows,
                                             AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr));
    if (!m_Scaler) return {};
    UseColorsOf(picture, *m_Scaler);

    // The scaler writes whole blocks and so goes past the end of a row. Therefore the rows are longer than
    // needed, and there is one more.
    const int strides[4] = {(columns / 16 + 2) * 64};
    Bytes scaled(static_cast<size_t>(strides[0]) * (rows + 1));
    uint8_t* const planes[4] = {scaled.data()};
    if (Av().sws_scale(m_Scaler.get(), picture.data, picture.linesize, 0, picture.height, planes, strides) <=
        0)
        return {};

    Bytes pixels(static_cast<size_t>(width) * height * 4);
    for (size_t alpha = 3; alpha < pixels.size(); alpha += 4) pixels[alpha] = 255;
    const size_t left = (width - columns) / 2;
    // Textures begin with the lowest row, pictures of a video with the highest.
    const size_t top = (height + rows) / 2 - 1;
    for (size_t row = 0; row < static_cast<size_t>(rows); row++)
        std::memcpy(&pixels[((top - row) * width + left) * 4], &scaled[row * strides[0]],
                    columns * size_t{4});
    return pixels;
}

}  // namespace engine
