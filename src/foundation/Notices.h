#pragma once

#include <functional>
#include <optional>
#include <string>

// Something that the player has to be told.
struct Notice {
    std::function<std::string()> m_Text;  // called only when it is shown: the language may come late
    bool m_IsGoodNews = false;
};

// For places and moments that have no window for it, such as the start. PopUpWarning shows one after the
// other.
class Notices {
  public:
    static void Add(Notice notice);
    static std::optional<Notice> Take();  // the oldest
};
