#pragma once

#include <string>

#include "progress/PopUpWarningCategory.h"

// Shows a text that the player only has to confirm. While a warning is open, further ones are ignored.
class PopUpWarning {
  public:
    static void Display(const std::string& message, PopUpWarningCategory category);
    static void Display(const std::string& message);
    static void DisplayAndLog(const std::string& message, PopUpWarningCategory category);
    static void DisplayAndLog(const std::string& message);
    static void DisplayGoodNews(const std::string& message);  // with a tick instead of the warning sign
    static void DisplayNextPending();                         // of PendingPopUps, unless a warning is open
    static bool IsActive();
    static void UseCancelButtonInsteadOfOK();  // call right after Display
};
