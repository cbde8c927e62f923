#pragma once

#include <optional>

#include "engine/scene/Component.h"
#include "engine/ui/Anchors.h"

namespace engine {

// Places its element otherwise on a phone, where fingers need more room. What the file leaves out stays as it
// is. A window that is too wide for a small phone gets narrower.
class OnPhone : public Component {
    FIELDS(OnPhone)
  public:
    std::optional<Anchors> m_Anchors;
    std::optional<Vector2> m_Position;
    std::optional<Vector2> m_Size;

    void Enabled() override { Fit(); }
    void Update() override { Fit(); }

  private:
    struct Place {
        Anchors anchors;
        Vector2 position, size;
    };
    void Fit();
    void KeepOnScreen() const;

    std::optional<Place> m_Usual;  // while it stands otherwise
};

}  // namespace engine
