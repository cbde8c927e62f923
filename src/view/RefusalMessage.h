#pragma once

#include <string>

#include "view/ScreenMessage.h"

// Says why the player's last step did less than it should. His next one takes that back, but not the press
// that was this step.
class RefusalMessage {
  public:
    static void Say(const std::string& text, float seconds) {
        ScreenMessage::Show(ScreenMessage::PlaceForBuilders(), text, seconds);
        ScreenMessage::ForBuilders()->EndWithStep();
    }
    static void TakeBack() {
        if (ScreenMessage* line = ScreenMessage::ForBuilders()) line->BeginStep();
    }
    static bool IsShown() { return ScreenMessage::ForBuilders()->IsAboutStep(); }
};
