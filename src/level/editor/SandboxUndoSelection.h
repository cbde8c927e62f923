#pragma once

#include <string>
#include <vector>

#include "engine/scene/Ref.h"
#include "foundation/Lives.h"

class SandboxItem;

// The selection in the undo and redo of the level editor; used by SandboxUndo. Undo selects what was selected
// before the edit, and redo what was selected after it. If the player has selected something else since, that
// stays selected, also through steps that take parts of it out of the level and bring them back.
class SandboxUndoSelection {
  public:
    using Ids = std::vector<std::string>;
    struct Change {
        Ids before, after;
    };

    static void Note();          // to be called at the end of every frame
    static Change FinishEdit();  // what was selected before and after the edit that ends in this frame
    // What to select after undoing or redoing a step that would select `ofStep`. To be asked before the level
    // changes.
    static Ids Choose(const Ids& ofStep);
    static void Select(const Ids& ids);

  private:
    static inline OfLevel<std::vector<engine::Ref<SandboxItem>>> m_BeforeEdit{};
    // What the last edit, undo or redo has selected, and which part of that was in the level.
    static inline OfLevel<Ids> m_Chosen{}, m_Found{};
    static inline OfLevel<bool> m_IsOwnChoice{false};  // whether the player had selected m_Chosen
};
