#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/Lives.h"
#include "level/editor/SandboxUndoBridge.h"
#include "records/level/SupportPillarProxy.h"

struct SandboxLayoutData;

// The whole level as records, taken when this is made, and what else the step that led here has done.
struct SandboxUndoState {
    SandboxUndoState();
    std::shared_ptr<SandboxLayoutData> m_State;
    std::string m_ShapeInTools;  // its undo id
    std::unique_ptr<SandboxUndoBridge::Change> m_Bridge;
    std::vector<SupportPillarProxy> m_DeletedPillars;
};

// Undo in the level editor. One edit that has changed something is one step. Undo and redo give each object
// of the level the record that it had before the step or after it. To the bridge they do what the step has
// done to it, piece by piece, so what was built since stays. A piece that finds no place in the level as it
// is by then waits, and is back as soon as there is one. Of support pillars only a deletion is taken back.
class SandboxUndo {
  public:
    using State = std::shared_ptr<SandboxUndoState>;

    static inline OfLevel<std::vector<State>> m_States{};  // oldest first
    static inline OfLevel<State> m_CurrentState{};         // what the level is now

    static void Clear();
    static void SnapShot();           // a step in any case
    static void SnapShotIfChanged();  // what every edit ends with
    // After an edit that goes on, or is no step of its own. The next step takes it along; if none comes, undo
    // begins with it.
    static void NoteEditWithoutSnapShot();
    static void FinishEdit();  // no other will take it along
    // After a change that belongs to the last step.
    static void AmendSnapShot();
    // After a shape has lost its pins and anchors outside the outline, because its tools have closed. That
    // belongs to the last step if it was made in these tools, and otherwise is a step of its own.
    static void SnapShotOfClosedTools(const std::string& undoGuidOfShape);
    // Whatever is dragged in the editor can be given back, as it was to the last bit.
    static void NoteDrag();
    static void TakeBackDrag();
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
    static inline OfLevel<std::shared_ptr<SandboxLayoutData>> m_BeforeDrag{};
    static inline OfLevel<bool> m_HasEditWithoutSnapShot{false};
};
