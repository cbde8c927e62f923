#pragma once

#include <optional>

#include "engine/scene/Component.h"
#include "engine/ui/Anchors.h"

namespace engine {

// Gives its element another place on a phone, where controls need more room. Fields that the content file
// leaves out don't change anything. A window that is too wide for a small phone becomes narrower.
class PhonePlacement : public Component {
    FIELDS(PhonePlacement)
  public:
    std::optional<Anchors> m_Anchors;
    std::optional<Vector2> m_Position;
    std::optional<Vector2> m_Size;
    std::optional<Vector2> m_Cell;  // of a grid; see Layout

    void Enabled() override { Fit(); }
    void Update() override { Fit(); }

  private:
    struct Placement {
        Anchors anchors;
        Vector2 position, size, cell;
    };
    void Fit();
    void KeepOnScreen() const;

    std::optional<Placement> m_Normal;  // the normal place; set only while the element has the one for phones
};

}  // namespace engine
