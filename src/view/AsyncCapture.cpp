/*
 * Looks up the preset for a recording quality, and separately copies a frame's pixels into a
 * texture.
 */
#include "view/AsyncCapture.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/render/Texture.h"

FIELDS_OF(AsyncCaptureQualityPreset, m_Width, m_Height, m_Framerate)
FIELDS_OF(AsyncCapture, m_QualityLow, m_QualityMedium, m_QualityHigh)

const AsyncCaptureQualityPreset* AsyncCapture::GetPresetForQuality(AsyncCaptureQuality quality) const {
    switch (quality) {
        case AsyncCaptureQuality::LOW:
            return &m_QualityLow;
        case AsyncCaptureQuality::MEDIUM:
            return &m_QualityMedium;
        case AsyncCaptureQuality::HIGH:
            return &m_QualityHigh;
    }
    // Reached only by a value outside the three cases, such as one cast from an int. Callers then
    // get null.
    engine::LogWarning("Unrecognized Async Capture Quality: " + engine::NameOf(quality));
    return nullptr;
}

bool AsyncCapture::CopyFrame(const Frame& frame, engine::Texture& texture) {
    const size_t pixels = static_cast<size_t>(texture.Width()) * static_cast<size_t>(texture.Height());
    if (frame.size() < 3 * pixels) return false;
    // A frame has 3 bytes per pixel, the texture 4: pixel 2 goes from bytes 6-8 to 8-10, and byte
    // 11 keeps its alpha.
    for (size_t i = 0; i < pixels; i++) std::copy_n(frame.data() + 3 * i, 3, texture.Pixels() + 4 * i);
    return true;
}
