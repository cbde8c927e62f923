#pragma once

#include <string>

#include "progress/PopUpWarningCategory.h"

// A text that the player only takes note of. While one is open, further ones are refused.
class PopUpWarning {
  public:
    static void Display(const std::string& message, PopUpWarningCategory category);
    static void Display(const std::string& message);
    static void DisplayAndLog(const std::string& message, PopUpWarningCategory category);
    static void DisplayAndLog(const std::string& message);
    static void DisplayGoodNews(const std::string& message);  // with a tick in place of the warning sign
    static void DisplayNextNotice();                          // if there is one, and no other warning is open
    static bool IsActive();
    static void UseCancelButtonInsteadOfOK();  // right after Display
};
