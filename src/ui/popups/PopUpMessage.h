#pragma once

#include <functional>
#include <string>

#include "progress/PopUpWarningCategory.h"

// Shows a message with an OK and usually a cancel button. While a message is open, further ones are ignored.
class PopUpMessage {
  public:
    using OnChoiceDelegate = std::function<void()>;

    static void Display(const std::string& message, OnChoiceDelegate okDelegate,
                        OnChoiceDelegate cancelDelegate, PopUpWarningCategory warningCategory);
    static void Display(const std::string& message, OnChoiceDelegate okDelegate,
                        OnChoiceDelegate cancelDelegate = {});
    // For a question whose OK deletes something: cancel is the highlighted answer, and the one that Enter
    // chooses.
    static void AskBeforeLoss(const std::string& message, OnChoiceDelegate okDelegate);
    static void DisplayOkOnly(const std::string& message, OnChoiceDelegate okDelegate);
    static bool IsActive();
};
