#pragma once

#include <string>

#include "engine/core/Time.h"
#include "foundation/Lives.h"
#include "view/GameLook.h"
#include "view/ScreenMessage.h"

// Says why the player's last step did less than it should, in red if it was in vain. His next one takes that
// back, but not the press that was this step.
class RefusalMessage {
  public:
    static void Say(const std::string& text, float seconds, bool wasInVain = false) {
        m_Text = wasInVain ? GameLook::MarkupForRed(text) : text;
        m_Start = engine::Time::UnscaledNow();
        ScreenMessage::Show(ScreenMessage::PlaceForBuilders(), m_Text, seconds);
    }
    static void TakeBack() {
        if (engine::Time::UnscaledNow() != m_Start) ScreenMessage::TakeBack(m_Text);
    }

  private:
    static inline OfLevel<std::string> m_Text{};
    static inline OfLevel<float> m_Start{-1.0f};
};
