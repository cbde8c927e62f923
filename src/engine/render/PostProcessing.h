#pragma once

#include <memory>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace engine {

// What is done to a finished image.
struct PostProcessingProfile {
    FIELDS(PostProcessingProfile)
    // Color grading.
    Color m_Tint = Color::White();
    float m_Saturation = 1.0f;
    float m_Contrast = 1.0f;
    float m_Vignette = 0.0f;  // how much darker the corners are
    // Turns the image into a pale drawing on this paper: 0 to 1.
    float m_ColorLoss = 0.0f;
    Color m_Paper{0.96f, 0.93f, 0.86f};
    Color m_Pencil{0.50f, 0.48f, 0.45f};  // what black becomes

    // The player's switches, which hold for all who share the profile.
    mutable bool hasColorGrading = true;
    // Smoothing after the fact, from 0 (quickest) to 4. It is the wish of a camera that gave up its samples;
    // as all cameras draw into one sampled picture here, the edges are smooth already.
    mutable bool hasAntiAliasing = false;
    mutable int antiAliasingPreset = 2;

    bool GradesColors() const;
};

// While it is on, it works on all that stands in its camera's viewport once that camera is done.
class PostProcessing : public Component {
    FIELDS(PostProcessing)
    std::shared_ptr<const PostProcessingProfile> m_Profile;
};

}  // namespace engine
