#pragma once

#include "progress/PopUpWarningCategory.h"

namespace engine {
class Toggle;
}

// The row in a pop-up by which the player does without it from now on. Only a toggle that the player has
// changed reaches the profile: the pop-up's answer may have put the category there meanwhile.
class NeverShowAgain {
  public:
    void Show(engine::Toggle& toggle, PopUpWarningCategory category);
    static void Hide(engine::Toggle& toggle);
    void Store(const engine::Toggle& toggle, PopUpWarningCategory category);

  private:
    bool m_Preset = false;
};
