#pragma once

#include <string>

#include "engine/core/Time.h"
#include "foundation/Lives.h"
#include "view/ScreenMessage.h"

// Says why the player's last step did less than it should. His next one takes that back, but not the press
// that was this step.
class RefusalMessage {
  public:
    static void Say(const std::string& text, float seconds) {
        m_Text = text;
        m_Start = engine::Time::UnscaledNow();
        ScreenMessage::Show(ScreenMessage::PlaceForBuilders(), text, seconds);
    }
    static void TakeBack() {
        if (engine::Time::UnscaledNow() != m_Start) ScreenMessage::TakeBack(m_Text);
    }

  private:
    static inline OfLevel<std::string> m_Text{};
    static inline OfLevel<float> m_Start{-1.0f};
};
