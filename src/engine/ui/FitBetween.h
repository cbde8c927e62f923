#pragma once

#include <optional>
#include <vector>

#include "engine/ui/AfterLayout.h"

namespace engine {

class Element;

// For an element between others whose widths change. It stays at its original place while there is room, and
// becomes narrower if the others come closer. If it would become narrower than m_MinWidth, it moves to
// where there is more room.
class FitBetween : public AfterLayout {
    FIELDS(FitBetween)
  public:
    std::vector<Ref<Element>> m_Left;  // elements to its left; hidden ones are ignored
    std::vector<Ref<Element>> m_Right;
    float m_Gap = 8.0f;
    float m_MinWidth = 0.0f;  // the smallest width that it may have at its original place

    void LaidOut() override;

  private:
    struct Extent {
        float x = 0.0f;
        float width = 0.0f;
    };
    std::optional<Extent> m_Original;  // as written in the content file
};

}  // namespace engine
