#pragma once

#include <optional>
#include <vector>

#include "engine/ui/AfterLayout.h"

namespace engine {

class Element;

// For an element between others whose widths change. Where they leave its place free, it stands there;
// otherwise it gets narrower, and at last moves to the middle of what they leave.
class KeepsClear : public AfterLayout {
    FIELDS(KeepsClear)
  public:
    std::vector<Ref<Element>> m_Left;  // those that aren't seen there don't count
    std::vector<Ref<Element>> m_Right;
    float m_Gap = 8.0f;
    float m_LeastWidth = 0.0f;  // before it moves

    void LaidOut() override;

  private:
    struct Place {
        float x = 0.0f;
        float width = 0.0f;
    };
    std::optional<Place> m_Home;  // from the file
};

}  // namespace engine
