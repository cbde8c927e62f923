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

    // Takes over what the player has built meanwhile. Called when the editor opens, and before undo and redo.
    static void NoteBuilding();
    // Accepts that pieces have gone from the level. They stay remembered, and may return with a later step.
    static void NoteLoss();
    // Whether edges have gone since the last call of NoteBuilding, NoteLoss or FinishEdit.
    static bool HasShedPieces();
    // Returns what the edit has changed in the bridge, or null.
    static std::unique_ptr<Change> FinishEdit();
    // Undo and Redo keep pieces that were built after the step, and update `change` to include them.
    static void Undo(Change& change) { Pass(change.after, change.before); }
    static void Redo(Change& change) { Pass(change.before, change.after); }
    static void Rebuild();  // builds the bridge after undo or redo, once all other objects are restored
    // The number of edges that exist, but have no place in the level as it is now.
    static size_t NumLeftOut() {
        return m_Whole.bridge.m_BridgeEdges.size() - m_Standing.m_BridgeEdges.size();
    }

  private:
    static void Pass(State& from, State& to);

    static inline OfLevel<State> m_Whole{};  // the bridge, including pieces that are left out of the level
    static inline OfLevel<BridgeSaveData> m_Standing{};  // what was in the level when last recorded here
};
