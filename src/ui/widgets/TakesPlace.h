#pragma once

#include <optional>

#include "engine/ui/AfterLayout.h"
#include "engine/ui/Anchors.h"

namespace engine {
class Element;
}

// Moves its element to the position and size of another one, as long as that is visible.
class TakesPlace : public engine::AfterLayout {
    FIELDS(TakesPlace)
    engine::Ref<engine::Element> m_Of;

    void LaidOut() override;

  private:
    struct Place {
        engine::Anchors anchors;
        engine::Vector2 position, size;
    };
    Place Find(const engine::Element& element) const;

    std::optional<Place> m_Home;  // the element's own place in the content file
};
