#pragma once

#include <vector>

#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/ScopedState.h"

class BridgeEdge;
class BridgeJoint;

// The joints and edges that the player has selected, each once and in the order of selection. They remove
// themselves when they are destroyed, so the references are always valid.
class BridgeSelectionSet {
  public:
    static inline LevelScoped<std::vector<engine::Ref<BridgeJoint>>> m_Joints{};
    static inline LevelScoped<std::vector<engine::Ref<BridgeEdge>>> m_Edges{};

    static bool IsEmpty() { return m_Joints.empty() && m_Edges.empty(); }
    static bool OnlyContainsJoints() { return !m_Joints.empty() && m_Edges.empty(); }
    static bool ContainsJoint(const BridgeJoint* joint);
    static bool ContainsEdge(const BridgeEdge* edge);
    static float GetCost();
    static engine::Vector2 CalculateSelectSetCenter();

    static void AddJoint(BridgeJoint* joint);
    static void AddEdge(BridgeEdge* edge);
    static void RemoveJoint(const BridgeJoint* joint);
    static void RemoveEdge(const BridgeEdge* edge);
    static void SelectEdge(BridgeEdge* edge) { AddEdge(edge); }
    static void DeSelectEdge(const BridgeEdge* edge) { RemoveEdge(edge); }
    static void SelectJointAndConnectedEdges(BridgeJoint* joint);
    static void DeSelectJoint(BridgeJoint* joint);  // its edges stay selected
    static void DeSelectAllJoints();
    static void DeSelectAllEdges();
    static void CancelSelection();

    // With `toggle` or `invert`, pieces that are already selected get deselected.
    static void TrySelectEdge(engine::Vector2 screenPos, bool toggle);
    static void SelectAllInRect(engine::Rect rect, bool invert);
    // Selects what the line from `start` to `end` crosses. The edges of a joint on the line are selected,
    // too.
    static void SelectAllInPath(engine::Vector3 start, engine::Vector3 end);

    // Deletes all selected pieces except anchors. The caller has to call BridgeActions::FlushRecording, so
    // that a whole drag of the eraser can be one step of undo.
    static void DeleteSelectionSet();
    static void CopySelectionSet();
    static void CutSelectionSet();
    static void PasteSelectionSet() {}  // does nothing: ClipboardManager pastes

  private:
    static void SelectAllJointsInPath(engine::Vector3 start, engine::Vector3 end);
    static void SelectAllEdgesInPath(engine::Vector3 start, engine::Vector3 end);
    static std::vector<BridgeEdge*> UnselectedEdges();
    static void FillClipboard();  // without planning what becomes of the copy
};
