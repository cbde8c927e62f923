#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/math/Vector3.h"
#include "records/bridge/BridgeEdgeProxy.h"
#include "records/bridge/BridgeJointProxy.h"
#include "records/bridge/BridgeSpringProxy.h"
#include "records/bridge/PistonProxy.h"
#include "records/bridge/SplitJointPart.h"
#include "records/bridge/SplitJointState.h"

class BridgeEdge;
class BridgeJoint;
class BridgeSpring;
class HydraulicsPhase;
class Piston;

// The kinds of changes that undo knows.
enum class BridgeAction : int32_t {
    CREATE_JOINT = 0,
    DELETE_JOINT = 1,
    CREATE_EDGE = 2,
    DELETE_EDGE = 3,
    TRANSLATE_JOINT = 4,
    MAKE_ANCHOR = 5,
    PISTON_SLIDER_TRANSLATE = 6,
    SPRING_SLIDER_TRANSLATE = 7,
    SPLIT_JOINT = 8,
    UNSPLIT_JOINT = 9,
};

// The hydraulics phases that don't affect a piston or split joint. When undo restores the piece, these phases
// leave it alone again. Phases that were created since then do affect it. So do all phases if the level's
// hydraulics controller, in which the player had chosen them, has been switched off since then.
struct SkippedPhases {
    std::vector<std::string> m_Guids;
    bool m_HadController = false;

    void Add(const HydraulicsPhase& phase);
    bool Contain(const HydraulicsPhase& phase) const;
};

// The split state of a joint: in which hydraulics phases it opens, and to which of its parts each edge
// belongs.
struct JointSplitSnapshot {
    struct Opening {
        std::string phase;  // guid
        SplitJointState state;
        ptrdiff_t index;  // index among the split joints of that phase
    };

    bool m_IsSplit;
    std::vector<Opening> m_Openings;
    SkippedPhases m_SkippedPhases;
    std::vector<std::pair<std::string, SplitJointPart>> m_Parts;  // guids of the edges, with their parts

    explicit JointSplitSnapshot(const BridgeJoint& joint);
    void ApplyTo(BridgeJoint& joint) const;
};

// One elementary change to the bridge, for undo and redo. The changed piece is stored as a record: as it was
// after the change, or just before undo or redo has last hidden it. Pointers wouldn't do, because a run
// replaces all joints and edges.
struct BridgeActionPacket {
    BridgeAction m_Action;
    std::optional<BridgeJointProxy> m_Joint;
    std::optional<BridgeEdgeProxy> m_Edge;
    std::optional<BridgeSpringProxy> m_Spring;
    std::optional<PistonProxy> m_Piston;
    // Guids of the phases that move the piston.
    std::optional<std::vector<std::string>> m_PistonHydraulicPhases;
    SkippedPhases m_PistonSkippedPhases;
    std::optional<JointSplitSnapshot> m_Split;
    std::optional<JointSplitSnapshot> m_SplitBefore;  // the joint before it was split or unsplit
    engine::Vector3 m_Translation;                    // for a slider: the change of its value, in x
    std::optional<engine::Vector3> m_From;            // exact start; m_Translation leads back only roughly

    BridgeActionPacket(BridgeAction action, const BridgeJoint& joint, engine::Vector3 translation = {});
    BridgeActionPacket(BridgeAction action, const BridgeEdge& edge);
    BridgeActionPacket(BridgeAction action, const Piston& piston, engine::Vector3 translation);
    BridgeActionPacket(BridgeAction action, const BridgeSpring& spring, engine::Vector3 translation);
};

// One step of undo: a list of changes, the oldest first. Not a vector, which would move these large records
// each time it grows.
struct BridgeUndoStep : std::deque<BridgeActionPacket> {
    std::vector<BridgeJointProxy> m_Anchors;  // the level's anchors when the step was recorded
};
