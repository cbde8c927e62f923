#pragma once

#include <string>

#include "view/GameLook.h"
#include "view/ScreenMessage.h"

// Says why the player's last step did less than it should, in red if it was in vain. His next one takes that
// back, but not the press that was this step.
class RefusalMessage {
  public:
    static void Say(const std::string& text, float seconds, bool wasInVain = false) {
        ScreenMessage::ShowForStep(ScreenMessage::PlaceForBuilders(),
                                   wasInVain ? GameLook::MarkupForRed(text) : text, seconds);
    }
    static void TakeBack() { ScreenMessage::BeginStep(); }
};
