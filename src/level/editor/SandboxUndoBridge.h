#pragma once

#include <memory>

#include "records/bridge/BridgeSaveData.h"

struct BridgeHistory;  // the undo and redo steps of the build mode

// The bridge in a state of the level editor's undo. Undo takes back only what an edit of the level has done
// to the bridge. What the player has built after the edit stays.
//
// A piece may have no valid place in the restored level, because it would be too long or its anchor is
// outside a custom shape. Such a piece is left out of the level, but remembered here for later steps.
class SandboxUndoBridge {
  public:
    // `before` and `now` are the bridge that stood in the level when it was last recorded, and the one that
    // stands there now.
    void FinishEdit(const BridgeSaveData& now);
    void Amend(const BridgeSaveData& before, const BridgeSaveData& now);       // makes the same change here
    void SyncBridge(const BridgeSaveData& before, const BridgeSaveData& now);  // after the build mode
    // Builds the bridge after undo or redo, once all other objects are restored. Returns whether pieces that
    // stood in the level have no place there any more.
    bool Rebuild(const BridgeSaveData& before) const;

    // The bridge after the change that leads from one version to the other.
    //
    // An example: an edit turned bridge A into B, then the player built x, and the bridge is now B+x. Undo
    // takes back only the edit. This leaves A+x, and the edit leads from A+x to B+x from now on. If the
    // player then builds y, the bridge is A+x+y. Redo makes the same change to that: B+x+y.
    SandboxUndoBridge WithChange(const SandboxUndoBridge& from, const SandboxUndoBridge& to) const;

  private:
    std::shared_ptr<const BridgeSaveData> m_Bridge = std::make_shared<BridgeSaveData>();
    std::shared_ptr<const BridgeHistory> m_History;
    bool m_HasLaterPieces = false;  // built after the step; they may overlap restored ones
};
