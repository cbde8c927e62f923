#include "view/AsyncCapture.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"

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
    engine::LogWarning("Unrecognized Async Capture Quality: " + engine::NameOf(quality));
    return nullptr;
}
