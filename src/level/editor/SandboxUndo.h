#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/ScopedState.h"
#include "level/editor/SandboxUndoBridge.h"
#include "level/editor/SandboxUndoSelection.h"
#include "level/terrain/CarriedItems.h"
#include "records/level/SupportPillarProxy.h"

struct SandboxLayoutData;

// The level after one step, and what undo needs to know besides. The constructor takes the snapshot of the
// current level. `last` is the state before the step, or null.
struct SandboxUndoState {
    explicit SandboxUndoState(const SandboxUndoState* last);
    // Compares the support pillars with those before the step. A moved or scaled pillar counts as a placed
    // one, and not as a deleted one.
    void RecordPillarChanges(const std::vector<SupportPillarProxy>& before);

    std::shared_ptr<SandboxLayoutData> m_State;
    CarriedItems::ItemStates m_ItemStates;
    // The undo id of the custom shape that was open in the shape tools; empty if they were closed.
    std::string m_ShapeInTools;
    SandboxUndoSelection m_Selection;
    SandboxUndoBridge m_Bridge;
    // As the step left it when it was last done, undone or redone. What differs was built since.
    SandboxUndoBridge m_BridgeAfter;
    // By the step:
    std::vector<SupportPillarProxy> m_DeletedPillars;
    bool m_HasPlacedPillars = false;  // also if it has moved or scaled them
};

// Undo and redo in the level editor. Each edit that changes something is one step. Undo and redo give each
// object the record that it had before or after the step. The bridge is restored as well, but keeps what the
// player has built since, and so is the selection. Of the changes to support pillars, only deletions can be
// undone. All others are steps as well, but undoing them only tells the player that the pillars stay.
class SandboxUndo {
  public:
    using State = std::shared_ptr<SandboxUndoState>;

    static inline LevelScoped<std::vector<State>> m_States{};  // oldest first
    // The entry of m_States that matches the level. While an edit goes on, this is the level before it.
    static inline LevelScoped<State> m_CurrentState{};

    static void Clear();
    static void SnapShot();  // records a step, even if nothing has changed
    // Has to be called at the end of every edit. If the edit has put two joints in the same place (see
    // CoincidentJoints.h), takes it back instead, tells the player why, and returns false.
    static bool SnapShotIfChanged();
    // For a change that is no step of its own yet, for example because a button is still held. The next step
    // will include it. If the player undoes first, it becomes a step before that.
    static void MarkEditPending();
    static bool HasPendingEdit() { return m_HasPendingEdit; }
    static void FinishEdit();  // records a pending edit as a step now
    // Adds a change to the last step, so that undo takes back both together.
    static void AmendSnapShot();
    // To be called when the shape tools have closed and removed pins and anchors outside the outline. That
    // belongs to the last step if this was made in the tools, and is a step of its own otherwise.
    static void SnapShotAfterShapeTools(const std::string& undoGuidOfShape);
    static void CancelEdit();  // takes back all changes since the last step
    // Both keep m_CurrentState up to date with what is no edit: what the player has built, to be called when
    // the editor opens, and what is selected, at the end of every frame.
    static void SyncBridge();
    static void SyncSelection();
    static bool CanUndo();
    static bool CanRedo();
    static void PrevSnapShot();  // undo
    static void NextSnapShot();  // redo
    // Restoring a recorded level, in SandboxUndoApplying.cpp, as is CancelEdit.
    static void LoadState(State state);
    // Makes all objects match the record, except support pillars and the bridge.
    static void ApplyState(const SandboxLayoutData& state);
    static void RefreshEditInfoForSelectedItem();  // see SandboxPanelRefresh.cpp
    static void RefreshSandboxPanels();            // see SandboxPanelRefresh.cpp

    // Replaces the bridge in the current snapshot and drops the steps that could be redone. Snapshots store
    // no hash of their bridge: `bridgeHash` is ignored, and GetBridgeHashForCurrentState returns an empty
    // text.
    static void SetBridgeForCurrentState(const BridgeSaveData& bridgeSaveData, const std::string& bridgeHash);
    static std::string GetBridgeHashForCurrentState() { return {}; }

  private:
    static inline LevelScoped<bool> m_HasPendingEdit{false};
};
