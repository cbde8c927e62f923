#pragma once

#include <functional>
#include <string>

#include "progress/PopUpWarningCategory.h"

// A message with an OK button, and mostly one to cancel. While one is open, further ones are refused.
class PopUpMessage {
  public:
    using OnChoiceDelegate = std::function<void()>;

    static void Display(const std::string& message, OnChoiceDelegate okDelegate,
                        OnChoiceDelegate cancelDelegate, PopUpWarningCategory warningCategory);
    static void Display(const std::string& message, OnChoiceDelegate okDelegate,
                        OnChoiceDelegate cancelDelegate = {});
    // For an OK that throws something away: the accent is on the way back.
    static void AskBeforeLoss(const std::string& message, OnChoiceDelegate okDelegate);
    static void DisplayOkOnly(const std::string& message, OnChoiceDelegate okDelegate);
    static bool IsActive();
};
