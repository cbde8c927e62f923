#pragma once

#include <functional>
#include <string>

#include "progress/PopUpWarningCategory.h"

// Shows a question with two answers. While a question is open, further ones are ignored.
class PopUpTwoChoices {
  public:
    using OnChoiceDelegate = std::function<void()>;

    static void Display(const std::string& message, const std::string& choiceA, const std::string& choiceB,
                        OnChoiceDelegate callbackA, OnChoiceDelegate callbackB,
                        PopUpWarningCategory warningCategory);
    static void Display(const std::string& message, const std::string& choiceA, const std::string& choiceB,
                        OnChoiceDelegate callbackA, OnChoiceDelegate callbackB);
    static bool IsActive();
};
