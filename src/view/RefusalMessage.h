#pragma once

#include <string>

#include "engine/core/Time.h"
#include "engine/platform/Device.h"
#include "foundation/Lives.h"
#include "view/ScreenMessage.h"

// Says why the player's last step did less than it should. His next one takes that back. On a phone, it
// stands where the magnifier was, because bridges seldom reach up there; elsewhere, in the middle.
class RefusalMessage {
  public:
    static void Say(const std::string& text, float seconds) {
        m_Text = text;
        m_End = engine::Time::UnscaledNow() + seconds;
        ScreenMessage::Show(Place(), text, seconds);
    }
    static void TakeBack() {
        const bool isLeft = Place() == ScreenMessageLocation::TOP_LEFT;
        if (ScreenMessage* line = isLeft ? ScreenMessage::m_TopLeft : ScreenMessage::m_TopCenter)
            line->TakeBack(m_Text);
        m_End = 0.0f;
    }
    static bool IsShown() { return engine::Time::UnscaledNow() < m_End; }

  private:
    static ScreenMessageLocation Place() {
        return engine::Device::IsPhone() ? ScreenMessageLocation::TOP_LEFT
                                         : ScreenMessageLocation::TOP_CENTER;
    }

    static inline OfLevel<std::string> m_Text{};
    static inline OfLevel<float> m_End{0.0f};
};
