#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {
class Texture;
}

enum class AsyncCaptureQuality : int { LOW, MEDIUM, HIGH };

struct AsyncCaptureQualityPreset {
    FIELDS(AsyncCaptureQualityPreset)
    int m_Width = 0;
    int m_Height = 0;
    int m_Framerate = 0;
};

// Where the frames of a replay would be kept. This edition records none: it is never initialized, and the
// panels that ask for frames stay in their state without a replay.
class AsyncCapture : public engine::Component {
    FIELDS(AsyncCapture)
    using Frame = std::vector<uint8_t>;  // red, green and blue of each pixel

    AsyncCaptureQualityPreset m_QualityLow, m_QualityMedium, m_QualityHigh;
    AsyncCaptureQuality m_AsyncCaptureQuality = AsyncCaptureQuality::LOW;
    AsyncCaptureQualityPreset m_AsyncCaptureQualityPreset;
    bool m_Initialized = false;
    bool m_IsRecording = false;
    // A ring of frames.
    int m_NumFrames = 0;
    int m_StartIndex = 0;
    int m_MaxFrames = 0;

    int width() const { return m_AsyncCaptureQualityPreset.m_Width; }
    int height() const { return m_AsyncCaptureQualityPreset.m_Height; }
    int framerate() const { return m_AsyncCaptureQualityPreset.m_Framerate; }
    const AsyncCaptureQualityPreset* GetPresetForQuality(AsyncCaptureQuality quality) const;

    void Init(AsyncCaptureQuality, int /*maxSeconds*/) {}
    void Reset() {}
    void SaveBytestream(std::span<const uint32_t> /*colors*/, int /*dataSize*/) {}
    void IncreaseIndex() {}
    virtual const Frame* GetFrame(int /*index*/) const { return nullptr; }
    const Frame* GetFirstFrame() const { return GetFrame(m_StartIndex); }
    // The picture's alpha stays what it is. False when the frame is too short for it.
    [[nodiscard]] static bool CopyFrame(const Frame& frame, engine::Texture& picture);
};
