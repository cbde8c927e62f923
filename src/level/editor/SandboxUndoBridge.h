#pragma once

#include <memory>

#include "foundation/Lives.h"
#include "records/bridge/BridgeSaveData.h"

struct BridgeHistory;  // the undo and redo steps of the build mode

// The bridge in the undo and redo of the level editor; used by SandboxUndo. Undo takes back only what an edit
// of the level has done to the bridge. What the player has built after the edit stays.
//
// A piece may have no valid place in the restored level, because it would be too long or its anchor is
// outside a custom shape. Such a piece is left out of the level, but remembered for later steps.
class SandboxUndoBridge {
  public:
    struct Version {
        std::shared_ptr<const BridgeSaveData> bridge = std::make_shared<BridgeSaveData>();
        std::shared_ptr<const BridgeHistory> history{};
        bool isMixed = false;  // also contains pieces built later, which may overlap restored ones
    };
    // The bridge of one state of the level: right after the edit that led to this state (`first`), and right
    // before the next edit (`last`). They differ if the player has built in between.
    struct State {
        Version first, last;
    };

    // Notes what the player has built since the last edit. Called when the editor opens, and before undo and
    // redo.
    static void NoteBuilding();
    // Whether the edit that is about to be recorded has removed edges, for example by moving their anchor
    // away.
    static bool HasShedPieces();
    // The bridge in the level before the edit that is about to be recorded.
    static const BridgeSaveData& BeforeEdit() { return m_Standing; }
    // Records the bridge after an edit, and returns it for the new state.
    static State FinishEdit();
    // Records the latest changes of the bridge as if they had been a part of the last edit.
    static void Amend();
    // Undo passes from a state to the one before it, Redo to the one after it.
    static void Undo(State& from, State& to) { Pass(from.first, to.last); }
    static void Redo(State& from, State& to) { Pass(from.last, to.first); }
    // Builds the bridge after undo or redo, once all other objects are restored. Returns whether pieces that
    // stood in the level have no place there any more.
    static bool Rebuild();

  private:
    static void Pass(Version& from, Version& to);

    static inline OfLevel<Version> m_Whole{};  // the bridge, including pieces that are left out of the level
    static inline OfLevel<BridgeSaveData> m_Standing{};  // the bridge in the level when it was last recorded
};
