#pragma once

#include <functional>
#include <optional>
#include <string>

// A message that the player has to see.
struct PendingPopUp {
    // Called when the message is shown, because the language may not be loaded before.
    std::function<std::string()> m_Text;
    bool m_IsGoodNews = false;
};

// Queue of messages from places that can't open a window, such as the start of the game. PopUpWarning takes
// and shows them one after the other.
class PendingPopUps {
  public:
    static void Add(PendingPopUp popUp);
    static std::optional<PendingPopUp> PopFront();  // the oldest one, if there is any
};
