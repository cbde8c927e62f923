/*
 * Decides whether a profile's color grading would change the image.
 */
#include "engine/render/PostProcessing.h"

#include "engine/content/FieldValues.h"

namespace engine {

FIELDS_OF(PostProcessingProfile, m_Tint, m_Saturation, m_Contrast, m_Vignette, m_ColorLoss, m_Paper, m_Pencil)
FIELDS_OF(PostProcessing, m_Profile)

bool PostProcessingProfile::GradesColors() const {
    // Only exactly neutral values count as neutral. m_ColorLoss has no influence here.
    const bool isNeutral =
        m_Tint == Color::White() && m_Saturation == 1.0f && m_Contrast == 1.0f && m_Vignette == 0.0f;
    return hasColorGrading && !isNeutral;
}

}  // namespace engine
