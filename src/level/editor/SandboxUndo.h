#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/Lives.h"
#include "records/bridge/BridgeSaveData.h"

struct BridgeHistory;
struct SandboxLayoutData;

// The bridge at one end of a step, and what could be undone and redone there by then.
struct BridgeSide {
    BridgeSaveData bridge;
    std::shared_ptr<const BridgeHistory> history;
};

// The whole level as records, taken when this is made.
struct SandboxUndoState {
    SandboxUndoState();
    std::shared_ptr<SandboxLayoutData> m_State;
    std::shared_ptr<BridgeSide> m_Before, m_After;  // of the step that led here, if it has changed the bridge
};

// Undo in the level editor: a snapshot after every edit. Going to another one changes in place what both
// have, and makes or destroys only the rest. Of the bridge a step takes back what it has done itself, so what
// was built since stays. Support pillars stay as they are, and so does what the workshop knows the level by:
// it may have been published since.
class SandboxUndo {
  public:
    using State = std::shared_ptr<SandboxUndoState>;

    static inline OfLevel<std::vector<State>> m_States{};  // oldest first
    static inline OfLevel<State> m_CurrentState{};         // what the level is now

    static void Clear();
    static void NoteBridge();  // before the first edit: the player comes from building
    static void SnapShot();
    static void SnapShotAfterDrag();  // none when all is back where it was: a click trembles a little
    // After an edit that is no step of its own. The next step takes it along; if none comes, undo begins
    // with it.
    static void NoteEditWithoutSnapShot();
    static void FinishEdit();  // no other will take it along
    // What follows from an edit only later is part of its step.
    static void AmendSnapShot();
    static bool CanUndo();
    static bool CanRedo();
    static void PrevSnapShot();
    static void NextSnapShot();
    static void LoadState(State state);
    static void ApplyState(const SandboxLayoutData& state);
    static void RefreshEditInfoForSelectedItem();  // both: SandboxPanelRefresh.cpp
    static void RefreshSandboxPanels();

    static void SetBridgeForCurrentState(const BridgeSaveData& bridgeSaveData, const std::string& bridgeHash);
    static std::string GetBridgeHashForCurrentState() { return {}; }

  private:
    // Since the bridge was noted last, by a step forwards or by its undo.
    static void NoteBridgeChange(SandboxUndoState& step, bool isUndo);

    static inline OfLevel<BridgeSaveData> m_Bridge{};
    static inline OfLevel<std::shared_ptr<const BridgeHistory>> m_BridgeHistory{};
    static inline OfLevel<bool> m_HasEditWithoutSnapShot{false};
};
