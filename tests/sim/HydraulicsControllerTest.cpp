/*
 * Builds small bridges and checks which pistons and split joints each hydraulics phase affects,
 * and what a phase does to them once it runs. The first test follows membership from creation
 * through a save, a reload and a read of older data, so each stage relies on the state left by the
 * one before. The second starts the simulation and looks at the joint after it has come apart,
 * then runs the phase until it completes and counts the sounds. Phases are reached through the
 * static HydraulicsController, and pistons and joints through the shared lists in Pistons and
 * BridgeJoints.
 */
#include "sim/hydraulics/HydraulicsController.h"

#include <map>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/Log.h"
#include "engine/sound/Sound.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "tests/bridge/BridgeScene.h"

using enum SplitJointState;

class HydraulicsControllerTest : public BridgeScene {
  protected:
    static HydraulicsPhase& Phase(const std::string& guid) {
        return *HydraulicsPhases::CreatePhaseFromProxy({1.0f, guid, ""});
    }
};

// `open` takes all new pistons and split joints, `closed` doesn't.
TEST_F(HydraulicsControllerTest, NewPistonsAndSplitJointsJoinThePhasesThatTakeThem) {
    HydraulicsPhase& open = Phase("open");
    HydraulicsPhase& closed = Phase("closed");
    // This has to come before the edge is made and the joint is split, because both are offered to
    // the phases at that moment.
    HydraulicsController::DisableNewAdditionsFromPhase(&closed);
    BridgeJoint& joint = Joint(0.0f, 0.0f);
    BridgeEdge& edge = Edge(joint, Joint(3.0f, 0.0f), BridgeMaterialType::HYDRAULICS);
    joint.Split();
    const Piston* piston = Pistons::GetPistonOnEdge(&edge);
    EXPECT_TRUE(HydraulicsController::PhaseAffectsPiston(&open, piston));
    EXPECT_FALSE(HydraulicsController::PhaseAffectsPiston(&closed, piston));
    EXPECT_EQ(HydraulicsController::GetSplitJointStateForPhase(&open, &joint), ALL_SPLIT);
    // A joint that isn't part of a phase reads as NONE_SPLIT, so asking about it is allowed.
    EXPECT_EQ(HydraulicsController::GetSplitJointStateForPhase(&closed, &joint), NONE_SPLIT);

    // A state other than the ALL_SPLIT which a new split joint gets by itself. Otherwise the check
    // on `pasted` would pass even if nothing were copied.
    HydraulicsController::SetSplitJointStateForPhase(&open, &joint, B_SPLIT_ONLY);
    BridgeJoint& pasted = Joint(5.0f, 0.0f);
    pasted.Split();
    HydraulicsController::CopySplitJointState(&joint, &pasted);
    EXPECT_EQ(HydraulicsController::GetSplitJointStateForPhase(&open, &pasted), B_SPLIT_ONLY);
    BridgeJoint& anchor = Anchor(0.0f, 5.0f);
    anchor.Split();

    // The guid is kept as a copy because the joint is looked up again after loading. The anchor's
    // reference is still read then, so anchors have to outlive ClearAndLoad.
    const std::string guid = joint.m_Guid;
    const BridgeSaveData saved = BridgeSave::Serialize();
    // Whether a phase takes new additions is carried across the load by this pair of calls, one on
    // each side of it.
    HydraulicsController::SaveDisableNewAdditionsState();
    Bridge::ClearAndLoad(saved);
    HydraulicsController::RestoreDisableNewAdditionsState();
    EndFrame();
    EXPECT_TRUE(anchor.m_IsSplit);
    // A split joint made after the load shows that `closed` still refuses additions.
    Joint(9.0f, 0.0f).Split();
    EXPECT_TRUE(HydraulicsController::GetSplitJointsForPhase(&closed).empty());
    const BridgeJoint* loaded = BridgeJoints::FindByGuid(guid);
    EXPECT_EQ(HydraulicsController::GetSplitJointStateForPhase(&open, loaded), B_SPLIT_ONLY);
    EXPECT_TRUE(HydraulicsController::PhaseAffectsPiston(&open, Pistons::m_Pistons[0]));
    EXPECT_TRUE(HydraulicsController::GetPistonsForPhase(&closed).empty());

    // Version 2 only stored which pistons move. All joints that can split did so.
    HydraulicsController::Deserialize(2, &saved.m_HydraulicsController);
    // The four are `joint`, `pasted`, the anchor and the joint at 9, which was split after saving.
    // The joint at 3 was never split and doesn't count. That `closed` refuses new additions makes
    // no difference here.
    EXPECT_EQ(HydraulicsController::GetSplitJointsForPhase(&closed).size(), 4u);
    EXPECT_EQ(HydraulicsController::GetSplitJointStateForPhase(&open, loaded), ALL_SPLIT);

    closed.Object().Destroy();
    EndFrame();
    // The count is taken after EndFrame, once the destroyed phase has left the list.
    EXPECT_EQ(HydraulicsController::m_ControllerPhases.size(), 1u);
    engine::SetLogPrinted(false);
    // The file names the phase "closed", which the level doesn't have any more.
    HydraulicsController::Deserialize(10, &saved.m_HydraulicsController);
    EXPECT_EQ(engine::TakeLog()[0].text,
              "Could not find HydraulicsPhase with GUID closed when deserializing Hydraulic Controller");
}

// The road splits in its middle. Each half is held by an edge of its own, and in the end they join again.
TEST_F(HydraulicsControllerTest, TheBridgeFollowsThePartsOfItsJoints) {
    HydraulicsPhase& phase = Phase("lift");
    BridgeJoint& middle = Joint(2.0f, 0.0f);
    const BridgeEdge& leftRoad = Edge(Anchor(0.0f, 0.0f), middle, BridgeMaterialType::ROAD);
    const BridgeEdge& rightRoad = Edge(middle, Anchor(4.0f, 0.0f), BridgeMaterialType::ROAD);
    // This edge holds the left half, and the two hydraulic edges below hold the right one.
    Edge(middle, Anchor(1.0f, -1.5f));
    for (const float x : {3.0f, 3.5f}) {
        Edge(middle, Anchor(x, 2.0f), BridgeMaterialType::HYDRAULICS);
        // The piston of the edge just made is the last in the list.
        Pistons::m_Pistons.back()->m_Slider->SetNormalizedValue(0.5f);
    }
    middle.Split();
    // Counted before the simulation starts, since the second half of `middle` is added as a joint
    // of its own.
    const size_t joints = BridgeJoints::m_Joints.size();
    Bridge::HideAllUI();
    Bridge::StartSimulation();
    phase.StartSimulation();
    EXPECT_FALSE(phase.IsComplete());
    Simulate(1);

    // An assertion, because the lines below take the last joint for the new half. Without a new
    // one they would look at the wrong joint.
    ASSERT_EQ(BridgeJoints::m_Joints.size(), joints + 1);
    const BridgeJoint& second = *BridgeJoints::m_Joints.back();
    // The left road keeps the original joint, while the right road is moved over to the new one.
    EXPECT_EQ(leftRoad.m_JointB, &middle);
    EXPECT_EQ(rightRoad.m_JointA, &second);
    EXPECT_TRUE(second.m_Cap->IsActive());
    EXPECT_TRUE(middle.m_Cap->IsActive());
    // Slightly smaller, so that the caps of both halves don't flicker.
    EXPECT_EQ(second.m_Cap->transform.LocalScale().x, 0.999f);
    int pinions = 0;
    for (const Piston* piston : Pistons::m_Pistons) {
        EXPECT_EQ(piston->m_JointA, &second);
        // IsActive adds 0 or 1, so the sum is the number of pins drawn.
        pinions += piston->m_PinionA->IsActive();
    }
    // Two pistons hang on the same joint, but only one draws the pin there.
    EXPECT_EQ(pinions, 1);

    // The limit of 600 rounds ends the test even if the phase never completes.
    for (int i = 0; i < 600 && !phase.IsComplete(); i++) Simulate(1);
    std::map<std::string, int> sounds;
    for (const engine::PlayedSound& sound : engine::Sound::TakePlayed()) sounds[sound.id]++;
    // Comparing the whole map also fails on a sound that isn't listed. The order of the sounds
    // doesn't matter.
    EXPECT_EQ(sounds, (std::map<std::string, int>{{"sfx_simulation_hydraulic_lp", 2},
                                                  {"sfx_simulation_hydraulic_connect", 2}}));
}
