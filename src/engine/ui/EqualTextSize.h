#pragma once

#include <string>

#include "engine/ui/AfterLayout.h"

namespace engine {

// Gives all labels in a row of buttons the same text size. If one of them has to shrink to fit, the others
// shrink with it.
class EqualTextSize : public AfterLayout {
    FIELDS(EqualTextSize)
  public:
    std::string m_Labels = "Label";  // the name of the labels' objects, which may be anywhere below this one
    // The name of the pictures that the buttons have, too. If one of the texts doesn't even fit at the
    // smallest size that can be read, none is shown, and the pictures are in the middle.
    std::string m_Pictures;

    void LaidOut() override;

  private:
    bool m_ShowsTexts = true;
    float m_NormalY = 0.0f;  // of the pictures
};

}  // namespace engine
