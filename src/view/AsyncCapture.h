#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {
class Texture;
}

enum class AsyncCaptureQuality : int { LOW, MEDIUM, HIGH };

// Size and frame rate of a recording.
struct AsyncCaptureQualityPreset {
    FIELDS(AsyncCaptureQualityPreset)
    int m_Width = 0;
    int m_Height = 0;
    int m_Framerate = 0;
};

// Would record a run's frames for a replay. This edition records none: the capture is never initialized, and
// panels that ask for frames show their state without a replay.
class AsyncCapture : public engine::Component {
    FIELDS(AsyncCapture)
    using Frame = std::vector<uint8_t>;  // red, green and blue byte of each pixel

    AsyncCaptureQualityPreset m_QualityLow, m_QualityMedium, m_QualityHigh;
    AsyncCaptureQuality m_AsyncCaptureQuality = AsyncCaptureQuality::LOW;
    AsyncCaptureQualityPreset m_AsyncCaptureQualityPreset;
    bool m_Initialized = false;
    bool m_IsRecording = false;
    // The frames form a ring buffer.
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
    // Copies the colors and keeps the texture's alpha. Returns false when the frame has too few pixels.
    [[nodiscard]] static bool CopyFrame(const Frame& frame, engine::Texture& texture);
};
