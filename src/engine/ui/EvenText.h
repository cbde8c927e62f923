#pragma once

#include <cstdint>
#include <string>

#include "engine/math/Vector2.h"
#include "engine/ui/AfterLayout.h"

namespace engine {

// Gives all labels in a row of buttons the same text size. If one of them has to shrink to fit, the others
// shrink with it.
class EvenText : public AfterLayout {
    FIELDS(EvenText)
  public:
    std::string m_Labels = "Label";  // the name of the labels' objects, which may be anywhere below this one

    void LaidOut() override;

  private:
    // Everything that the text size depends on. It is calculated again only if something here has changed.
    struct Seen {
        int changes = -1;
        int resizings = 0;
        uint32_t textsVersion = 0;
        Vector2 screen;
        bool operator==(const Seen&) const = default;
    };
    Seen m_Seen;
};

}  // namespace engine
