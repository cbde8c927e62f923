#pragma once

#include <memory>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace engine {

// Effects that are applied to the finished image of a camera.
struct PostProcessingProfile {
    FIELDS(PostProcessingProfile)
    // Color grading. The values here change nothing; a saturation of 0 gives a gray image.
    Color m_Tint = Color::White();
    float m_Saturation = 1.0f;
    float m_Contrast = 1.0f;
    float m_Vignette = 0.0f;  // how much darker the corners are, from 0 to 1
    // How much the image turns into a pale drawing on paper, from 0 to 1.
    float m_ColorLoss = 0.0f;
    Color m_Paper{0.96f, 0.93f, 0.86f};   // the color that replaces white
    Color m_Pencil{0.50f, 0.48f, 0.45f};  // the color that replaces black

    // Settings of the player, which apply to all cameras with this profile.
    mutable bool hasColorGrading = true;
    // Antialiasing as an effect, from 0 (fastest) to 4. hasAntiAliasing and antiAliasingPreset are kept but
    // not used, because all cameras draw into one picture with antialiasing of its own.
    mutable bool hasAntiAliasing = false;
    mutable int antiAliasingPreset = 2;

    bool GradesColors() const;
};

// Applies its profile to the viewport of the camera on the same object, after that camera has drawn.
class PostProcessing : public Component {
    FIELDS(PostProcessing)
    std::shared_ptr<const PostProcessingProfile> m_Profile;
};

}  // namespace engine
