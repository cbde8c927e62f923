#pragma once

#include <string>

#include "engine/core/Time.h"
#include "foundation/Lives.h"
#include "view/ScreenMessage.h"

// Says why the player's last step did less than it should. His next one takes that back.
class RefusalMessage {
  public:
    static void Say(const std::string& text, float seconds) {
        m_Text = text;
        m_End = engine::Time::UnscaledNow() + seconds;
        ScreenMessage::Show(ScreenMessage::PlaceForBuilders(), text, seconds);
    }
    static void TakeBack() {
        if (ScreenMessage* line = ScreenMessage::ForBuilders()) line->TakeBack(m_Text);
        m_End = 0.0f;
    }
    static bool IsShown() { return engine::Time::UnscaledNow() < m_End; }

  private:
    static inline OfLevel<std::string> m_Text{};
    static inline OfLevel<float> m_End{0.0f};
};
