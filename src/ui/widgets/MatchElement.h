#pragma once

#include <optional>

#include "engine/ui/AfterLayout.h"
#include "engine/ui/Anchors.h"

namespace engine {
class Element;
}

// Moves its element to the position and size of another one, as long as that is visible.
class MatchElement : public engine::AfterLayout {
    FIELDS(MatchElement)
    engine::Ref<engine::Element> m_Target;

    void LaidOut() override;

  private:
    struct Placement {
        engine::Anchors anchors;
        engine::Vector2 position, size;
    };
    Placement GetPlacement(const engine::Element& element) const;

    std::optional<Placement> m_OwnPlacement;  // as in the content file
};
