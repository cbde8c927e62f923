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
    // The name of the pictures that the buttons have, too. If one of the texts doesn't even fit at the
    // smallest size that can be read, none is shown, and the pictures are in the middle.
    std::string m_Pictures;

    void LaidOut() override;

  private:
    void ShowTexts(bool shows);

    // Everything that the text size depends on. It is calculated again only if something here has changed.
    struct Seen {
        int changes = -1;
        int resizings = 0;
        uint32_t textsVersion = 0;
        Vector2 screen;
        bool operator==(const Seen&) const = default;
    };
    Seen m_Seen;
    bool m_ShowsTexts = true;
    float m_UsualHeight = 0.0f;  // of the pictures
};

}  // namespace engine
