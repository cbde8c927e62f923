#pragma once

#include <functional>
#include <string>

// Asks for one line of text. While one is open, further ones are refused.
class PopupInputField {
  public:
    using OnOkDelegate = std::function<void(const std::string&)>;

    static void Display(const std::string& title, const std::string& defaultText, OnOkDelegate okDelegate);
    static bool IsActive();
};
