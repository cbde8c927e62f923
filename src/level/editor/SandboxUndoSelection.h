#pragma once

#include <string>
#include <vector>

#include "engine/scene/Ref.h"

class SandboxItem;

// The selection in a state of the level editor's undo. Undo selects what was selected before the edit, and
// redo what was selected after it. If the player has selected something else since, that stays selected, also
// through steps that take parts of it out of the level and bring them back.
class SandboxUndoSelection {
  public:
    using Ids = std::vector<std::string>;

    Ids m_BeforeStep, m_AfterStep;

    void FinishEdit();
    void Sync();  // stores what the player has selected since
    // What to select after undoing or redoing a step that would select `ofStep`.
    Ids GetIdsToSelect(const Ids& ofStep) const;
    // Selects what `last`, the state before the undo or redo, has chosen.
    void Select(const Ids& chosen, const SandboxUndoSelection& last);

  private:
    std::vector<engine::Ref<SandboxItem>> m_Items;  // at the last Sync
    Ids m_PlayerSelection;  // what the player has selected since the last edit; empty if nothing
};
