#pragma once

#include <optional>

#include "engine/ui/AfterLayout.h"
#include "engine/ui/Anchors.h"

namespace engine {
class Element;
}

// Puts its element where another one stands, for as long as that is seen.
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

    std::optional<Place> m_Home;  // from the file
};
