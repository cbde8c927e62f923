/*
 * Declares the selection as static state, so there is one for the whole program. The lists are
 * public, but code that appends to them directly bypasses the check for duplicates and the call
 * that tells a joint it is selected.
 */
#pragma once

#include <vector>

#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"

class BridgeEdge;
class BridgeJoint;

// The joints and edges that the player has selected, in that order.
class BridgeSelectionSet {
  public:
    static inline std::vector<engine::Ref<BridgeJoint>> m_Joints;
    static inline std::vector<engine::Ref<BridgeEdge>> m_Edges;

    static bool ContainsJoint(const BridgeJoint* joint);
    static bool ContainsEdge(const BridgeEdge* edge);
    static void SelectJoint(BridgeJoint* joint);
    static void SelectEdge(BridgeEdge* edge);
    static void SelectJointAndConnectedEdges(BridgeJoint* joint);
    // Takes the joint off the list and also tells it so.
    static void DeSelectJoint(BridgeJoint* joint);
    static bool TrySelectEdge(engine::Vector2 screenPos, bool toggle);
    static void SelectAllInRect(const engine::Rect& rect, bool toggle);
    static void SelectAllInPath(engine::Vector3 from, engine::Vector3 to);
    // Only drops the list entry, without telling the joint; DeSelectJoint does both.
    static void Remove(const BridgeJoint* joint);
    static void Remove(const BridgeEdge* edge);
    static void CancelSelection();
    static float GetCost();
    static void DeleteSelectionSet();  // hides all but the anchors
};
