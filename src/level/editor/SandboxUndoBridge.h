#pragma once

#include <memory>

#include "foundation/Lives.h"
#include "records/bridge/BridgeSaveData.h"

struct BridgeHistory;  // the undo and redo steps of the build mode

// The bridge in the undo and redo of the level editor; used by SandboxUndo. A piece may have no valid place
// in the restored level, because it would be too long or its anchor is outside a custom shape. Such a piece
// is left out of the level, but remembered for later steps.
class SandboxUndoBridge {
  public:
    struct Version {
        std::shared_ptr<const BridgeSaveData> bridge = std::make_shared<BridgeSaveData>();
        std::shared_ptr<const BridgeHistory> history{};
        bool isMixed = false;  // also contains pieces built later, which may overlap restored ones
    };
    // The bridge of one state of the level: as the edit had left it, and as it was before the next edit. What
    // differs has been built in between, and is no part of either edit.
    struct State {
        Version first, last;
    };

    // Takes over what the player has built meanwhile. Called when the editor opens, and before undo and redo.
    static void NoteBuilding();
    // Whether edges have gone since the last call of another function of this class.
    static bool HasShedPieces();
    // Returns the bridge after an edit, for a new state.
    static State FinishEdit();
    // Adds what has changed in the bridge since to the edit that has led to the current state.
    static void Amend();
    // Undo and Redo pass from one state to the next. They keep what was built since.
    static void Undo(State& from, State& to) { Pass(from.first, to.last); }
    static void Redo(State& from, State& to) { Pass(from.last, to.first); }
    // Builds the bridge after undo or redo, once all other objects are restored. Returns whether pieces that
    // stood in the level have no place there any more.
    static bool Rebuild();

  private:
    static void Pass(Version& from, Version& to);

    static inline OfLevel<Version> m_Whole{};  // the bridge, including pieces that are left out of the level
    static inline OfLevel<BridgeSaveData> m_Standing{};  // what was in the level when last recorded here
};
