#include "level/SandboxItemLabel.h"

#include "engine/content/FieldValues.h"
#include "engine/picking/BoxCollider.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

FIELDS_OF(SandboxItemLabel, m_Background, m_Text, m_TextColor, m_TextColorDesaturated, m_BackgroundColor,
          m_BackgroundColorDesaturated)

void SandboxItemLabel::Created() {
    m_Collider = Object().Get<engine::BoxCollider>();
    if (m_Collider) m_Collider->m_Size = {1.3f, 1.5f, 2.0f};
}

float SandboxItemLabel::GetScaleX(size_t numChars) {
    constexpr float Short[] = {4.0f, 4.0f, 5.5f, 7.0f, 8.0f};
    return numChars < std::size(Short) ? Short[numChars] : 2.0f * static_cast<float>(numChars);
}

void SandboxItemLabel::SetDesaturated(bool desaturated) {
    m_Text->m_Color = desaturated ? m_TextColorDesaturated : m_TextColor;
    m_Background->m_Color = desaturated ? m_BackgroundColorDesaturated : m_BackgroundColor;
}
