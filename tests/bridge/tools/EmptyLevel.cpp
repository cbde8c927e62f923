/*
 * Sets up the empty valley in which the tests of the building tools play, and gives them short
 * ways to edit, point, listen and look. `SetUp` starts the game and opens the valley, and
 * `OpenAnew` can be called again within a test. `Edge` and `AddPhase` change the bridge directly,
 * while `Hold`, `Draw` and `Touch` send input as a player would, so that the tools do the work.
 */
#include "tests/bridge/tools/EmptyLevel.h"

#include <algorithm>

#include "bridge/BridgeMaterials.h"
#include "engine/scene/SceneObject.h"
#include "foundation/utils/Utils.h"
#include "progress/Profile.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_Materials.h"
#include "view/Cameras.h"
#include "view/PointsOfView.h"

using namespace engine::Driver;

void EmptyLevel::SetUp() {
    Game::SetUp();
    OpenAnew();
}

void EmptyLevel::OpenAnew() {
    // These settings are static, so what an earlier test switched on would otherwise still be on.
    Profile::m_GridEnabled = Profile::m_AutoTriangulateEnabled = Profile::m_EdgeBisectEnabled = false;
    Profile::m_AutoDrawEnabled = false;
    Profile::m_PipOption = PipOption::Off;
    OpenLevelText(R"({
      "m_ThemeStubKey": "PineMountains",
      "m_Anchors": [{"m_IsAnchor": true, "m_Guid": "anchor"}],
      "m_TerrainStretches": [
        {"m_Pos": [-20, 0, 0], "m_TerrainIslandType": "Bookend"},
        {"m_Pos": [50, 0, 0], "m_TerrainIslandType": "Bookend", "m_Flipped": true}
      ],
      "m_Budget": {"m_CashBudget": 10000000}
    })");
    // The tests reckon with these numbers: a piece of wood with the full length of 2 metres costs
    // $200.
    BridgeMaterials::m_WoodMaterial->m_PricePerMeter = 100.0f;
    BridgeMaterials::m_WoodMaterial->m_MaxLength = 2.0f;
    GameUI::m_Instance->m_Materials->SelectMaterial(WOOD);
    LookAt({3.0f, 0.0f}, 6.0f);
    // Drops the sounds of opening the level, so that a test hears only its own.
    TakeSounds();
}

void EmptyLevel::LookAt(Vector2 point, float cameraSize) {
    // Only x and y change. The camera keeps its distance from the scene.
    Cameras::MainTransform().SetPosition({point, Cameras::MainTransform().Position().z});
    Cameras::SetOrthographicSize(cameraSize);
    // The pivot and the visibility of details depend on the camera, so they are updated after both
    // its position and its size are set.
    PointsOfView::UpdatePivotBasedOnCamera();
    Bridge::RefreshZoomDependentVisibility();
    RunFrames();
}

void EmptyLevel::ShowGrid() {
    Profile::m_GridEnabled = true;
    GameUI::m_Grid->SetActive(true);
}

void EmptyLevel::OpenWithBridge() {
    OpenAnew();
    AddPhase("phase");
    Edge({0.0f, 0.0f}, {2.0f, 0.0f}, ROAD);
    Edge({2.0f, 0.0f}, {4.0f, 0.0f}, ROAD);
    Edge({0.0f, 0.0f}, {1.0f, 1.5f});
    Edge({1.0f, 1.5f}, {2.0f, 0.0f});
    Edge({4.0f, 0.0f}, {5.5f, 0.0f}, HYDRAULICS);
}

HydraulicsPhase& EmptyLevel::AddPhase(const std::string& guid) {
    HydraulicsPhase* phase = HydraulicsPhases::CreatePhaseFromProxy({0.0f, guid, ""});
    // The controller may already have its own entry for the new phase. A second one is not added.
    if (!HydraulicsController::FindControllerPhaseWithHydraulicsPhase(phase))
        HydraulicsController::AddPhase(phase, {}, {});
    return *phase;
}

BridgeEdge& EmptyLevel::Edge(Vector2 a, Vector2 b, BridgeMaterialType material) {
    // A joint is created only where none exists, so edges that meet at a point share one joint.
    for (const Vector2 end : {a, b})
        if (!JointAt(end)) BridgeJoints::CreateJoint(end, Utils::GenerateUniqueId());
    BridgeEdge& edge = *BridgeEdges::CreateEdgeWithPistonOrSpring(JointAt(a), JointAt(b), material);
    // Counts the new edge in the budget at once, without waiting for a frame.
    Budget::UpdateManual();
    return edge;
}

BridgeJoint* EmptyLevel::JointAt(Vector2 point) {
    // Accepts a distance of up to 2 millimetres, because positions that were dragged or computed
    // are rarely exact. The result is null if no joint is that close.
    return BridgeJoints::FindClosestJointWithin(point, 0.002f);
}

BridgeEdge* EmptyLevel::EdgeAt(Vector2 a, Vector2 b) {
    return BridgeEdges::GetEdgeFromJoints(JointAt(a), JointAt(b));
}

EmptyLevel::Actions EmptyLevel::LastStep() {
    Actions actions;
    // `back()` must not be called on an empty stack.
    if (BridgeUndo::m_Stack.empty()) return actions;
    for (const BridgeActionPacket& packet : BridgeUndo::m_Stack.back()) actions.push_back(packet.m_Action);
    return actions;
}

void EmptyLevel::Hold(Vector2 from, Vector2 to) {
    PointAt(from);
    Press();
    PointAt(to);
}

void EmptyLevel::Draw(Vector2 from, Vector2 to, BridgeMaterialType material) {
    Bridge::m_BuildMaterialType = material;
    RunFrames(6, 0.1);  // a pause of 0.6 seconds, so that the stroke can't count as a double press
    Drag(from, to);
}

void EmptyLevel::Touch(int finger, Vector2 point, bool down) {
    engine::Input::ReportTouch(finger, OnScreen(point), down);
    RunFrames();
}

void EmptyLevel::RunAndReturn() {
    StartRun();
    RunFrames(3);
    StopRun();
}

bool EmptyLevel::WasSoundPlayed(const std::string& sound) {
    return std::ranges::count(TakeSounds(), sound) > 0;
}

// Compares whole texts, so a part of a longer text isn't found.
bool EmptyLevel::Shows(const std::string& text) {
    return std::ranges::count(ShownTexts(), text) > 0;
}
