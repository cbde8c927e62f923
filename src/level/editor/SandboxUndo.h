#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "foundation/Lives.h"

struct BridgeSaveData;
struct SandboxLayoutData;

// The whole level as records, taken when this is made.
struct SandboxUndoState {
    SandboxUndoState();
    std::shared_ptr<SandboxLayoutData> m_State;
};

// Undo in the level editor: a snapshot after every edit. Going to another one changes in place what both
// have, and makes or destroys only the rest. The bridge, the theme and support pillars stay as they are, and
// so does what the workshop knows the level by: it may have been published since.
class SandboxUndo {
  public:
    using State = std::shared_ptr<SandboxUndoState>;

    static inline OfLevel<std::vector<State>> m_States{};  // oldest first
    static inline OfLevel<State> m_CurrentState{};         // what the level is now
    // The joints of the bridge that an anchor was dropped on, and the anchor that gave way to each.
    static inline OfLevel<std::map<std::string, std::string>> m_JointsMadeAnchors{};

    static void Clear();
    static void SnapShot();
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
};
