#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/Lives.h"
#include "level/editor/SandboxUndoBridge.h"
#include "records/level/SupportPillarProxy.h"

struct SandboxLayoutData;

// A state in the undo history: the whole level as records, captured by the constructor, and what the step
// that led to this state has done to the bridge and to support pillars.
struct SandboxUndoState {
    SandboxUndoState();
    std::shared_ptr<SandboxLayoutData> m_State;
    std::string m_ShapeInTools;  // the undo id of the custom shape whose tools were open, if any
    std::unique_ptr<SandboxUndoBridge::Change> m_Bridge;
    std::vector<SupportPillarProxy> m_DeletedPillars;
};

// The undo history of the level editor. Every edit that changes something is one step. Undo and redo give
// each level object the record that it had before or after the step. The bridge is not replaced as a whole:
// undo and redo only revert or repeat what the step has changed in it, so pieces that were built later stay.
// A piece that doesn't fit into the level at the moment is left out, and comes back as soon as it fits. Of
// support pillars, only a deletion can be undone.
class SandboxUndo {
  public:
    using State = std::shared_ptr<SandboxUndoState>;

    static inline OfLevel<std::vector<State>> m_States{};  // oldest first
    static inline OfLevel<State> m_CurrentState{};         // the state that the level is in

    static void Clear();
    static void SnapShot();           // always adds a step
    static void SnapShotIfChanged();  // adds a step if something has changed; every edit ends with this call
    // Notes a change that is no step yet, such as a value that changes while a button is held. The next step
    // includes the change. If the player presses Undo first, the change becomes a step of its own.
    static void NoteEditWithoutSnapShot();
    static void FinishEdit();  // turns such a noted change into a step
    // Adds the latest change to the last step.
    static void AmendSnapShot();
    // To be called when the tools of a custom shape have closed, which removes pins and anchors outside its
    // outline. That loss belongs to the last step if it was made in these tools. Otherwise it is a step of
    // its own.
    static void SnapShotOfClosedTools(const std::string& undoGuidOfShape);
    // NoteDrag remembers the level when a drag begins. TakeBackDrag restores it exactly when the drag is
    // cancelled.
    static void NoteDrag();
    static void TakeBackDrag();
    static bool CanUndo();
    static bool CanRedo();
    static void PrevSnapShot();
    static void NextSnapShot();
    static void LoadState(State state);
    static void ApplyState(const SandboxLayoutData& state);
    // These two are in SandboxPanelRefresh.cpp.
    static void RefreshEditInfoForSelectedItem();
    static void RefreshSandboxPanels();

    static void SetBridgeForCurrentState(const BridgeSaveData& bridgeSaveData, const std::string& bridgeHash);
    static std::string GetBridgeHashForCurrentState() { return {}; }

  private:
    static inline OfLevel<std::shared_ptr<SandboxLayoutData>> m_BeforeDrag{};
    static inline OfLevel<bool> m_HasEditWithoutSnapShot{false};
};
