#pragma once

#include <memory>

#include "foundation/Lives.h"
#include "records/bridge/BridgeSaveData.h"

struct BridgeHistory;  // what could be undone and redone while building

// The bridge on its way through the editor's steps. What finds no place in the level as it is by then,
// because it would be too long or its anchor lies outside a shape, is left out there, but not forgotten.
class SandboxUndoBridge {
  public:
    struct State {
        BridgeSaveData bridge;
        std::shared_ptr<const BridgeHistory> history;
        bool isMixed = false;  // with what was built since, which may lie in the same place
    };
    // What one step does to it.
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

    static inline OfLevel<State> m_Whole{};
    static inline OfLevel<BridgeSaveData> m_Standing{};  // as much of it as was there when it was noted last
};
