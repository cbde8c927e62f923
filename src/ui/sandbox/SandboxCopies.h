#pragma once

#include <vector>

class SandboxItem;

// Copies the selected items of the level editor. The copies keep their arrangement if there is room for it.
class SandboxCopies {
  public:
    // Returns the copies, which are not selected yet. Items that can't be copied, such as banks, have none.
    static std::vector<SandboxItem*> CopySelection();
    // Moves a single copy to where it has room, and ends its move as the release after a drag does.
    static void Settle(SandboxItem& copy);
};
