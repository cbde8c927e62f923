#include "sim/HydraulicsController.h"

#include "bridge/Bridge.h"
#include "bridge/BridgeEdge.h"
#include "bridge/BridgeJoint.h"
#include "bridge/BridgeJoints.h"
#include "bridge/BridgeSave.h"
#include "bridge/Piston.h"
#include "bridge/Pistons.h"
#include "engine/Log.h"
#include "physics/Node.h"
#include "physics/joints/HydraulicController.h"
#include "sim/HydraulicsPhase.h"
#include "sim/HydraulicsPhases.h"
#include "tests/bridge/BridgeScene.h"

using enum SplitJointState;

class HydraulicsControllerTest : public BridgeScene {
  protected:
    static HydraulicsPhase& Phase(const std::string& guid) {
        return *HydraulicsPhases::CreatePhaseFromProxy({1.0f, guid, ""});
    }
};

TEST_F(HydraulicsControllerTest, NewPistonsAndSplitJointsJoinThePhasesThatTakeThem) {
    HydraulicsPhase& open = Phase("open");
    HydraulicsPhase& closed = Phase("closed");
    HydraulicsController::DisableNewAdditionsFromPhase(&closed);
    BridgeJoint& joint = Joint(0.0f, 0.0f);
    BridgeEdge& edge = Edge(joint, Joint(3.0f, 0.0f), BridgeMaterialType::HYDRAULICS);
    joint.Split();
    const Piston* piston = Pistons::GetPistonOnEdge(&edge);
    EXPECT_TRUE(HydraulicsController::PhaseAffectsPiston(&open, piston));
    EXPECT_FALSE(HydraulicsController::PhaseAffectsPiston(&closed, piston));
    EXPECT_EQ(HydraulicsController::GetSplitJointStateForPhase(&open, &joint), ALL_SPLIT);
    EXPECT_EQ(HydraulicsController::GetSplitJointStateForPhase(&closed, &joint), NONE_SPLIT);

    HydraulicsController::SetSplitJointStateForPhase(&open, &joint, B_SPLIT_ONLY);
    const std::string guid = joint.m_Guid;
    const BridgeSaveData saved = BridgeSave::Serialize();
    Bridge::ClearAndLoad(saved);
    EndFrame();
    const BridgeJoint* loaded = BridgeJoints::FindByGuid(guid);
    EXPECT_EQ(HydraulicsController::GetSplitJointStateForPhase(&open, loaded), B_SPLIT_ONLY);
    EXPECT_TRUE(HydraulicsController::PhaseAffectsPiston(&open, Pistons::m_Pistons[0]));
    EXPECT_TRUE(HydraulicsController::GetPistonsForPhase(&closed).empty());

    closed.Object().Destroy();
    EndFrame();
    EXPECT_EQ(HydraulicsController::m_ControllerPhases.size(), 1u);
    engine::SetLogPrinted(false);
    HydraulicsController::Deserialize(10, &saved.m_HydraulicsController);
    EXPECT_EQ(engine::TakeLog()[0].text,
              "Could not find HydraulicsPhase with GUID closed when deserializing Hydraulic Controller");
}

TEST_F(HydraulicsControllerTest, APhaseOpensItsJointAndMovesItsPistonInARun) {
    HydraulicsPhase& phase = Phase("lift");
    BridgeJoint& left = Anchor(0.0f, 0.0f);
    BridgeJoint& middle = Joint(2.0f, 0.0f);
    BridgeJoint& right = Anchor(4.0f, 0.0f);
    Edge(left, middle, BridgeMaterialType::ROAD);
    Edge(middle, right, BridgeMaterialType::ROAD);
    Edge(left, Joint(1.0f, 3.0f), BridgeMaterialType::HYDRAULICS);
    middle.Split();
    const size_t joints = BridgeJoints::m_Joints.size();
    Bridge::StartSimulation();
    auto& controller = *Kelo::Physics::HydraulicController::instance();
    ASSERT_EQ(controller.sets.size(), 1u);
    EXPECT_EQ(controller.sets[0].hydraulicEdges.size(), 1u);
    EXPECT_FALSE(phase.IsComplete());  // nothing else starts this level
    Simulate(5);
    // The joint's second part got a joint of its own.
    EXPECT_EQ(BridgeJoints::m_Joints.size(), joints + 1);
}
