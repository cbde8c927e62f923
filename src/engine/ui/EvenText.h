#pragma once

#include <cstdint>
#include <string>

#include "engine/math/Vector2.h"
#include "engine/ui/AfterLayout.h"

namespace engine {

// A row of buttons looks like one: where a long word has to shrink, the words beside it shrink with it.
class EvenText : public AfterLayout {
    FIELDS(EvenText)
  public:
    std::string m_Labels = "Label";  // the name that these have in common, somewhere below

    void LaidOut() override;

  private:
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
