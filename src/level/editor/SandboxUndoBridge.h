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
    // What an edit of the level has done to the bridge, when it was last done, undone or redone.
    struct Edit {
        Version before, after;
    };

    // Notes what the player has built since the last edit. Called when the editor opens, and before undo and
    // redo.
    static void NoteBuilding();
    // Whether the edit that is about to be recorded has removed edges, for example by moving their anchor
    // away.
    static bool HasShedPieces();
    // The bridge in the level before the edit that is about to be recorded.
    static const BridgeSaveData& BeforeEdit() { return m_Standing; }
    // Records the bridge after an edit.
    static Edit FinishEdit();
    // Records the latest changes of the bridge as if they had been a part of the last edit. `next` is the one
    // that can be redone, or null.
    static void Amend(Edit& last, Edit* next);
    // Both work out the bridge for Rebuild, and return the edit as the next redo or undo needs it.
    //
    // An example: an edit turned bridge A into B, then the player built x, and the bridge is now B+x. Undo
    // takes back only the edit. This leaves A+x, and the edit leads from A+x to B+x from now on. If the
    // player then builds y, the bridge is A+x+y. Redo makes the same change to that: B+x+y.
    static Edit Undo(const Edit& edit);
    static Edit Redo(const Edit& edit);
    // Builds the bridge after undo or redo, once all other objects are restored. Returns whether pieces that
    // stood in the level have no place there any more.
    static bool Rebuild();

  private:
    // The present bridge after the change from one version to the other.
    static Version Changed(const Version& from, const Version& to);

    static inline OfLevel<Version> m_Whole{};  // the bridge, including pieces that are left out of the level
    static inline OfLevel<BridgeSaveData> m_Standing{};  // the bridge in the level when it was last recorded
};
