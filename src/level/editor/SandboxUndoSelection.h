#pragma once

#include <string>
#include <vector>

#include "engine/scene/Ref.h"
#include "foundation/Lives.h"

class SandboxItem;

// The selection in the undo and redo of the level editor; used by SandboxUndo. Undo selects what was selected
// before the edit, and redo what was selected after it. If the player has selected something else since, the
// selection stays as it is.
class SandboxUndoSelection {
  public:
    using Ids = std::vector<std::string>;
    struct Change {
        Ids before, after;
    };

    static void Note();          // to be called at the end of every frame
    static Change FinishEdit();  // what was selected before and after the edit that ends in this frame
    // Whether undo and redo may change the selection. To be asked before they change the level.
    static bool MayChange();
    static void Select(const Ids& ids);

  private:
    static inline OfLevel<std::vector<engine::Ref<SandboxItem>>> m_BeforeEdit{};
    static inline OfLevel<Ids> m_LeftByLastStep{};  // what the last edit, undo or redo has left selected
};
