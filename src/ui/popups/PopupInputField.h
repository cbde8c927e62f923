#pragma once

#include <functional>
#include <string>

// Asks the player for one line of text. While it is open, further questions are ignored.
class PopupInputField {
  public:
    using OnOkDelegate = std::function<void(const std::string&)>;

    static void Display(const std::string& title, const std::string& defaultText, OnOkDelegate okDelegate);
    static bool IsActive();
};
