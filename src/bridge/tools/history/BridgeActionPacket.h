#pragma once

#include <cstddef>
#include <cstdint>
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

// The phases that leave a piece alone. One that was made later takes it like any other piece, and so do all
// once the level has lost the controller by which they were chosen.
struct IdlePhases {
    std::vector<std::string> m_Guids;
    bool m_HadController = false;

    void Add(const HydraulicsPhase& phase);
    bool Contain(const HydraulicsPhase& phase) const;
};

// When a joint opens, and which of its parts each edge holds on to.
struct JointSplit {
    struct Opening {
        std::string phase;
        SplitJointState state;
        ptrdiff_t place;  // among all that this phase opens
    };

    bool m_IsSplit;
    std::vector<Opening> m_Openings;
    IdlePhases m_IdlePhases;
    std::vector<std::pair<std::string, SplitJointPart>> m_Parts;  // by the guids of the edges

    explicit JointSplit(const BridgeJoint& joint);
    void ApplyTo(BridgeJoint& joint) const;
};

// One elementary change, and its objects as they were after it, or when it last hid them. It holds records
// only, because a run replaces every live joint and edge.
struct BridgeActionPacket {
    BridgeAction m_Action;
    std::optional<BridgeJointProxy> m_Joint;
    std::optional<BridgeEdgeProxy> m_Edge;
    std::optional<BridgeSpringProxy> m_Spring;
    std::optional<PistonProxy> m_Piston;
    std::optional<std::vector<std::string>> m_PistonHydraulicPhases;  // their guids
    IdlePhases m_PistonIdlePhases;
    std::optional<JointSplit> m_Split;
    std::optional<JointSplit> m_SplitBefore;  // of a joint that was split or unsplit
    engine::Vector3 m_Translation;            // of a slider: the change of its value, in x
    std::optional<engine::Vector3> m_From;    // because a sum of floats doesn't lead back exactly

    BridgeActionPacket(BridgeAction action, const BridgeJoint& joint, engine::Vector3 translation = {});
    BridgeActionPacket(BridgeAction action, const BridgeEdge& edge);
    BridgeActionPacket(BridgeAction action, const Piston& piston, engine::Vector3 translation);
    BridgeActionPacket(BridgeAction action, const BridgeSpring& spring, engine::Vector3 translation);
};

// What one press of undo takes back, oldest change first.
using BridgeStep = std::vector<BridgeActionPacket>;
