#pragma once

#include <optional>
#include <vector>

#include "engine/ui/AfterLayout.h"

namespace engine {
class Element;
}

// Moves its element down while it would cover one of the others.
class StackBelow : public engine::AfterLayout {
    FIELDS(StackBelow)
    std::vector<engine::Ref<engine::Element>> m_Others;
    float m_Gap = 12.0f;

    void LaidOut() override;

  private:
    // The element's own y position, and the one that it was given here. PhonePlacement may change the former.
    std::optional<float> m_OwnY, m_AssignedY;
};
