#pragma once

#include "progress/PopUpWarningCategory.h"

namespace engine {
class Toggle;
}

// The "never show again" toggle in a pop-up. Store only changes the profile if the player has changed the
// toggle, because the pop-up's callback may have stored the same category meanwhile.
class NeverShowAgain {
  public:
    void Show(engine::Toggle& toggle, PopUpWarningCategory category);
    static void Hide(engine::Toggle& toggle);
    void Store(const engine::Toggle& toggle, PopUpWarningCategory category);

  private:
    bool m_InitialValue = false;
};
