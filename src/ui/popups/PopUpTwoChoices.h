#pragma once

#include <functional>
#include <string>

#include "progress/PopUpWarningCategory.h"

// A question with two answers. While one is open, further ones are refused.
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
