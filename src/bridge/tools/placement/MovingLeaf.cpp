#include "bridge/tools/placement/MovingLeaf.h"

#include <algorithm>
#include <unordered_map>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"

using engine::Vector3;

namespace {

// Whether an edge moves both of its ends alike. Ropes, springs and pistons don't.
bool IsStiff(const BridgeEdge& edge) {
    using enum BridgeMaterialType;
    return edge.IsRoad() || edge.GetMaterialType() == WOOD || edge.GetMaterialType() == STEEL;
}

// A group of joints that stiff edges connect, so that they move as one.
struct Body {
    size_t joinedTo;  // index of the body that contains this one, or its own index
    bool hasRoad = false, hasPiston = false, hasTwoAnchors = false;
    const BridgeJoint* anchor = nullptr;

    bool IsLeaf() const { return hasRoad && hasPiston && !hasTwoAnchors; }
};

// Divides the bridge into bodies that can move independently of each other.
class Bodies {
  public:
    Bodies() {
        for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
            // An anchor doesn't connect its edges: each can turn around it separately.
            if (!edge->IsActive() || !IsStiff(*edge) || edge->m_JointA->m_IsAnchor ||
                edge->m_JointB->m_IsAnchor)
                continue;
            const size_t body = Find(*edge->m_JointA, edge->m_JointAPart);
            m_Bodies[body].joinedTo = Find(*edge->m_JointB, edge->m_JointBPart);
        }
        for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
            if (!edge->IsActive()) continue;
            Note(*edge, *edge->m_JointA, edge->m_JointAPart);
            Note(*edge, *edge->m_JointB, edge->m_JointBPart);
        }
    }

    const Body& operator[](size_t body) const { return m_Bodies[body]; }

    // The body to which a joint belongs. The parts of a split joint belong to separate bodies.
    size_t Find(const BridgeJoint& joint, SplitJointPart part) {
        const auto [first, isNew] = m_FirstPart.try_emplace(&joint, m_Bodies.size());
        for (int i = 0; isNew && i < 3; i++) m_Bodies.push_back({m_Bodies.size()});
        size_t body = first->second + (joint.m_IsSplit ? static_cast<size_t>(part) : 0);
        while (m_Bodies[body].joinedTo != body) body = m_Bodies[body].joinedTo;
        return body;
    }

    // The body to which a new edge from `from` to the joint would belong.
    size_t FindFacing(const BridgeJoint& joint, Vector3 from) {
        if (joint.m_IsAnchor) return FindBeside(joint, from);
        return Find(joint, from.x > joint.Position().x ? SplitJointPart::B : SplitJointPart::A);
    }

  private:
    // Several bodies can turn around one anchor. A new corner belongs to the one with the nearest joint.
    size_t FindBeside(const BridgeJoint& anchor, Vector3 corner) {
        const BridgeEdge* nearest = nullptr;
        const auto distance = [&](const BridgeEdge& edge) {
            return Distance(edge.OtherJoint(&anchor)->Position(), corner);
        };
        for (const BridgeEdge* edge : BridgeEdges::m_Edges)
            if (edge->IsActive() && IsStiff(*edge) && edge->HasJoint(&anchor) &&
                !edge->OtherJoint(&anchor)->m_IsAnchor && (!nearest || distance(*edge) < distance(*nearest)))
                nearest = edge;
        if (!nearest) return Find(anchor, SplitJointPart::A);
        return nearest->m_JointA == &anchor ? Find(*nearest->m_JointB, nearest->m_JointBPart)
                                            : Find(*nearest->m_JointA, nearest->m_JointAPart);
    }

    void Note(const BridgeEdge& edge, const BridgeJoint& end, SplitJointPart part) {
        if (end.m_IsAnchor) return;
        Body& body = m_Bodies[Find(end, part)];
        body.hasRoad |= edge.IsRoad();
        body.hasPiston |= edge.IsPiston();
        const BridgeJoint* other = edge.OtherJoint(&end);
        if (!other->m_IsAnchor || !IsStiff(edge)) return;
        body.hasTwoAnchors |= body.anchor && body.anchor != other;
        body.anchor = other;
    }

    std::unordered_map<const BridgeJoint*, size_t> m_FirstPart;
    std::vector<Body> m_Bodies;
};

}  // namespace

std::vector<const BridgeJoint*> FindWhatHoldsLeaf(const BridgeJoint& start, Vector3 corner,
                                                  const std::vector<BridgeJoint*>& joints) {
    std::vector<const BridgeJoint*> found;
    Bodies bodies;
    const size_t own = bodies.FindFacing(start, corner);
    std::ranges::copy_if(joints, std::back_inserter(found), [&](const BridgeJoint* joint) {
        if (joint->m_IsAnchor) return bodies[own].IsLeaf() && bodies[own].anchor != joint;
        const size_t other = bodies.FindFacing(*joint, corner);
        return other != own && (bodies[own].IsLeaf() || bodies[other].IsLeaf());
    });
    return found;
}
