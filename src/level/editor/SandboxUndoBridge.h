#pragma once

#include <memory>

#include "foundation/Lives.h"
#include "records/bridge/BridgeSaveData.h"

struct BridgeHistory;  // the undo and redo steps of the build mode

// Undoes and redoes what the editor's steps do to the bridge; used by SandboxUndo. A piece may have no valid
// place in the restored level, because it would be too long or its anchor is outside a custom shape. Such a
// piece is left out of the level, but remembered for later steps.
class SandboxUndoBridge {
  public:
    struct State {
        BridgeSaveData bridge;
        std::shared_ptr<const BridgeHistory> history;
        bool isMixed = false;  // also contains pieces built later, which may overlap restored ones
    };
    // The bridge before and after one step.
    struct Change {
        State before, after;
    };

    static void NoteBuilding();                   // the player comes back from it
    static void NoteLoss();                       // of what has lost its place, and isn't taken back as such
    static bool HasShedPieces();                  // since the last NoteBuilding, NoteLoss or FinishEdit
    static std::unique_ptr<Change> FinishEdit();  // none when it has left the bridge alone
    // What was built since the step was passed last stays, and is part of it from now on.
    static void Undo(Change& change) { Pass(change.after, change.before); }
    static void Redo(Change& change) { Pass(change.before, change.after); }
    static void Rebuild();  // in a level that is ready for it

  private:
    static void Pass(State& from, State& to);

    static inline OfLevel<State> m_Whole{};  // the bridge, including pieces that are left out of the level
    static inline OfLevel<BridgeSaveData> m_Standing{};  // what was in the level when last recorded here
};
