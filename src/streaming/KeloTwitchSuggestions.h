#pragma once

// What the viewers have proposed. Nothing arrives yet.
class KeloTwitchSuggestions {
  public:
    static int GetNumberOfUnseenNotifications() { return 0; }
};
