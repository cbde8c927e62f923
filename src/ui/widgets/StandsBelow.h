#pragma once

#include <optional>
#include <vector>

#include "engine/ui/AfterLayout.h"

namespace engine {
class Element;
}

// Moves its element down while it would cover one of the others.
class StandsBelow : public engine::AfterLayout {
    FIELDS(StandsBelow)
    std::vector<engine::Ref<engine::Element>> m_Others;
    float m_Gap = 12.0f;

    void LaidOut() override;

  private:
    std::optional<float> m_Home;  // the element's y position in the content file
};
