#pragma once

#include <span>
#include <string>
#include <vector>

#include "bridge/tools/PointerDrag.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/ScopedState.h"

class BridgeEdge;
class BridgeJoint;
namespace engine {
class Line;
}

// The move tool: drags a joint as far towards the pointer as its edges, the level and the budget allow.
class BridgeJointMovement {
  public:
    using Edges = std::span<BridgeEdge* const>;

    static constexpr float PROBE_DISTANCE = 0.01f;  // metres

    static inline LevelScoped<engine::Ref<BridgeJoint>> m_SelectedJoint{};
    // The move began with a long press while the player was drawing. When it ends, he draws again.
    static inline LevelScoped<bool> m_CancelMoveModeOnRelease{false};
    // Lines around the area in which the joint can move.
    static inline std::vector<engine::Ref<engine::Line>> m_Arcs;

    static void Init() {}  // nothing to prepare
    static void ProcessClick(engine::Vector2 screenPos);
    static void SelectJoint(BridgeJoint& joint);
    static void UpdateManual();
    static void MoveSelectedJoint(BridgeJoint& joint, engine::Vector3 pointer);
    static bool HasMessage() { return m_CancelMoveModeOnRelease || !m_FailureText.empty(); }
    static void FinalizeMovement();  // ends the drag as one step of undo
    static void CancelMovement();    // ends the drag and puts the joint back

    static engine::Vector3 CalculateTargetPos(engine::Vector3 mouseWorldPos, const BridgeJoint& joint,
                                              Edges edges);
    static bool EdgeIsValidLength(float length, float max);
    static void RefreshEdgeTransforms(Edges edges);

    // The area in which a joint can move, in BridgeJointMovementBoundary.cpp, as are the lines around it. A
    // position satisfies the constraint of an edge if it is within the edge's maximum length of the end that
    // isn't m_SelectedJoint.
    static bool PosInsideBoundary(engine::Vector3 pos, Edges edges);
    static bool PosSatisfiesAllContraints(engine::Vector3 pos, const BridgeJoint* anchor, Edges edges);
    static bool PosSatisfiesContraint(engine::Vector3 pos, const BridgeJoint& anchor, float radius);

  private:
    static bool IsHeld();
    static std::string GetMessageText();
    static void EndMovement();
    // How close the joint can get to the pointer, worked out without moving it.
    struct MovePlan {
        engine::Vector3 position;
        std::string failureText{};  // empty if the joint reaches the pointer
        bool endsOutside = false;   // the pointer is outside the world's bounds
    };
    static MovePlan PlanMove(const BridgeJoint& joint, engine::Vector3 pointer);

    static void CreateMovementBoundary();
    static void CreateArcs(const BridgeJoint& anchor, float radius, Edges constraints);
    static void CreateArc(engine::Vector3 center, float radius, float fromDegrees, float toDegrees);
    static void UpdateArcs();
    static void DisableArcs();

    static inline LevelScoped<PointerDrag> m_Drag{};
    static inline LevelScoped<std::string> m_FailureText{};  // empty while the joint follows the pointer
};
