/*
 * Plays a list of acts in an endless loop: a saved bridge is built piece by piece, a vehicle tries
 * to cross it, the bridge is taken down and the valley changes to the width of the next act.
 * Update moves through these steps by the time spent in each, and Enter does the work that is due
 * once at the start of a step. Bridge, joints, hydraulics phases and vehicles are shared global
 * state, so Clear has to empty them before the next Build.
 */
#include "game/BridgeShow.h"

#include <algorithm>
#include <optional>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterial.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/BridgeSave.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/BridgeRopes.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Label.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/UtilsFormat.h"
#include "game/GameSettings.h"
#include "game/GameStateManager.h"
#include "level/WorldBounds.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/joints/HydraulicController.h"
#include "physics/joints/Vehicle.h"
#include "records/bridge/BridgeSaveData.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/water/WaterBlocks.h"
#include "view/audio/BridgeAudio.h"
#include "view/audio/InterfaceAudio.h"
#include "view/audio/SimAudio.h"

FIELDS_OF(ShowAct, m_Title, m_Bridge, m_Gap, m_Vehicle, m_Speed, m_ViewHeight, m_Boat)
FIELDS_OF(BridgeShow, m_Acts, m_LeftBank, m_RightBank, m_Water, m_Camera, m_Caption, m_Title, m_Cost,
          m_Confetti, m_GroundHeight, m_WaterHeight)

namespace {

constexpr float OpeningSeconds = 1.2f;
constexpr float BuildingSeconds = 2.5f;
constexpr float PauseSeconds = 0.8f;  // between one thing and the next
constexpr float TakeDownSeconds = 0.7f;
// Seconds after which an act ends even if the vehicle is stuck.
constexpr float LongestDrive = 40.0f;
// Compared with the way the boat has sailed. At 2.2 metres per second it takes 2.5 seconds.
constexpr float BoatIsThrough = 5.5f;  // metres

float ViewOf(const ShowAct& act) {
    // An act without a height of its own gets one from its gap: 10 metres give 2.2 + 3.6 = 5.8.
    return act.m_ViewHeight > 0.0f ? act.m_ViewHeight : 2.2f + 0.36f * act.m_Gap;
}

KeloPhysics::Vehicle* Traveller() {
    return Vehicles::m_Vehicles.empty() ? nullptr : Vehicles::m_Vehicles.front().Get();
}

// None before its first step.
std::optional<Kelo::Math::Vec2> PlaceOfTraveller() {
    const KeloPhysics::Vehicle* vehicle = Traveller();
    if (!vehicle || vehicle->chassis().empty() || !vehicle->chassis().front()) return std::nullopt;
    return vehicle->chassis().front()->motion().com;
}

void SoundOfPiece(size_t number) {
    const BridgeEdge* edge = Bridge::m_RevealEdges[number];
    // A piece without an edge or a material stays silent, as do bungee ropes.
    const BridgeMaterial* material = edge ? edge->m_Material.Get() : nullptr;
    if (material && material->m_MaterialType != BridgeMaterialType::BUNGINE_ROPE)
        BridgeAudio::PlayCreateEdge(material->m_MaterialType);
}

}  // namespace

void BridgeShow::Started() {
    // The other methods index m_Acts without checking, so nothing may run with an empty list.
    if (m_Acts.empty()) return SetEnabled(false);
    if (BridgeMaterials::m_BridgeMaterials.empty()) BridgeMaterials::Init();
    WorldBounds::Init(GameSettings::WorldWidth(), GameSettings::WorldMinY(), GameSettings::WorldMaxY());
    GameStateManager::SwitchToStateImmediate(GameState::SIM);
    // Start and target are the same here, so OpenValley sets up the first valley at once, without
    // a movement.
    m_OldGap = m_Acts.front().m_Gap;
    m_OldView = ViewOf(m_Acts.front());
    OpenValley(1.0f);
    Enter(Step::Build);
}

void BridgeShow::FixedUpdate() {
    Bridge::FixedUpdateManual();
}

void BridgeShow::Update() {
    m_StepTime += engine::Time::FrameTime();
    switch (m_Step) {
        case Step::OpenValley:
            OpenValley(m_StepTime / OpeningSeconds);
            if (m_StepTime >= OpeningSeconds) Enter(Step::Build);
            break;
        // Lasts at least 2.5 + 0.8 = 3.3 seconds.
        case Step::Build:
            // Only one piece appears with each picture, so a slow device takes longer.
            if (m_StepTime >= BuildingSeconds + PauseSeconds &&
                Bridge::m_NextRevealIndex >= Bridge::m_RevealEdges.size())
                Enter(Step::Drive);
            break;
        case Step::Drive:
            SendVehicle();
            ShowOutcome();
            // Counts unbroken time only: if the vehicle is no longer past the end, it starts again
            // at 0. After 1.6 seconds the act is over.
            m_OverTime = IsOver() ? m_OverTime + engine::Time::FrameTime() : 0.0f;
            if (m_OverTime >= 2.0f * PauseSeconds || m_StepTime > LongestDrive) Enter(Step::TakeDown);
            break;
        case Step::TakeDown:
            TakeDown(m_StepTime / TakeDownSeconds);
            if (m_StepTime < TakeDownSeconds) break;
            Clear();
            // The old gap and view have to be kept before m_Act moves on, because OpenValley
            // blends from them to the values of the next act.
            m_OldGap = m_Gap;
            m_OldView = ViewOf(m_Acts[m_Act]);
            // Returns to the first act after the last one. A single act simply repeats.
            m_Act = (m_Act + 1) % m_Acts.size();
            Enter(Step::OpenValley);
            break;
    }
    // Taken before the update, so that a higher count afterwards shows that a piece has appeared.
    // The old count is then the index of that piece.
    const size_t shownPieces = Bridge::m_NextRevealIndex;
    Bridge::UpdateManual();
    Vehicles::UpdateManual();
    if (m_Step == Step::Build) {
        BridgeJoints::HideAllUI();
        if (Bridge::m_NextRevealIndex > shownPieces) SoundOfPiece(shownPieces);
    }
    if (Bridge::IsSimulating())
        BridgeEdges::SetStressColor();
    else
        BridgeEdges::SetOriginalColor();
    // The boat and the camera come after the step, as they use the gap, the view height and the
    // pause that it has just set.
    PlaceBoat();
    PlaceCamera();
    ColorLandscape();
}

void BridgeShow::Enter(Step step) {
    // Enter is called in the middle of Update, so the rest of that frame already runs with the new
    // step.
    m_Step = step;
    m_StepTime = 0.0f;
    if (step == Step::Build) Build();
    if (step == Step::Drive) Drive();
    if (step == Step::TakeDown && m_Caption) m_Caption->SetBool("visible", false);
}

void BridgeShow::OpenValley(float share) {
    const ShowAct& act = m_Acts[m_Act];
    m_Gap = engine::SmoothStep(m_OldGap, act.m_Gap, share);
    // The banks move apart evenly around x = 0: a gap of 10 puts them at -5 and 5.
    if (m_LeftBank) m_LeftBank->transform.SetPosition({-m_Gap / 2.0f, 0.0f});
    if (m_RightBank) m_RightBank->transform.SetPosition({m_Gap / 2.0f, 0.0f});
    if (m_Water) {
        const engine::Vector3 scale = m_Water->transform.LocalScale();
        // One metre wider than the gap, so the water reaches half a metre past the edge of each
        // bank.
        m_Water->transform.SetLocalScale({m_Gap + 1.0f, scale.y, scale.z});
    }
    if (m_Camera) m_Camera->m_OrthographicSize = engine::SmoothStep(m_OldView, ViewOf(act), share);
}

// It sways a little, as one does who looks at a model from all sides.
void BridgeShow::PlaceCamera() {
    if (!m_Camera) return;
    const float time = engine::Time::UnscaledNow();
    const float half = m_Camera->m_FieldOfView / 2.0f * engine::DegreesToRadians;
    // On narrow screens both banks have to be in the picture, too.
    const float height = std::max(m_Camera->m_OrthographicSize, (m_Gap / 2.0f + 3.0f) / m_Camera->Aspect());
    // The distance at which the perspective camera sees `height` above and below the middle. With
    // a field of view of 60 degrees and a height of 10, it is 10 * 0.866 / 0.5 = 17.3.
    const float distance = height * engine::Cos(half) / engine::Sin(half);
    const auto look = engine::Quaternion::FromEuler(
        {6.0f + 1.5f * engine::Sin(0.21f * time), 12.0f * engine::Sin(0.13f * time), 0.0f});
    const engine::Vector3 middle(0.0f, m_GroundHeight + 0.1f * height);
    // Steps back from the middle along the line of sight, so the middle stays in the center of the
    // picture however the camera sways.
    m_Camera->GetTransform().SetPositionAndRotation(middle - look * engine::Vector3(0.0f, 0.0f, distance),
                                                    look);
}

// The landscape is pale paper until somebody drives.
void BridgeShow::ColorLandscape() {
    constexpr float ChangePerSecond = 1.2f, Most = 0.8f;
    constexpr engine::Color PaleWater(0.56f, 0.63f, 0.67f, 0.8f);
    if (!m_Camera) return;
    // Moves at a fixed rate from wherever it is, so a change of step causes no jump. From 0.8 to 0
    // takes two thirds of a second.
    m_Camera->m_ColorLoss = engine::MoveTowards(m_Camera->m_ColorLoss, m_Step == Step::Drive ? 0.0f : Most,
                                                ChangePerSecond * engine::Time::FrameTime());
    // What sinks has to shine through the water, so that is drawn after the landscape and pales by itself.
    auto* water = m_Water ? m_Water->Get<engine::MeshRenderer>() : nullptr;
    if (!water || !water->m_Material) return;
    // Kept once, before the first change. Blending from the current color instead would make the
    // water paler with each frame.
    if (!m_WaterColor) m_WaterColor = water->m_Material->m_Color;
    water->OwnMaterial().m_Color = Lerp(*m_WaterColor, PaleWater, m_Camera->m_ColorLoss);
}

void BridgeShow::Build() {
    const BridgeSaveData* bridge = m_Acts[m_Act].m_Bridge.get();
    if (!bridge) return;
    // The phases exist under their saved GUIDs before the bridge is read, so that its parts can
    // refer to them.
    for (const auto& phase : bridge->m_HydraulicsController.m_Phases)
        HydraulicsPhases::CreatePhase({}, phase.m_HydraulicsPhaseGuid);
    BridgeSave::Deserialize(*bridge);
    // Has to follow Deserialize, because the cost is that of the bridge as it now stands.
    ShowCaption();
    BridgeEdges::UpdateTransforms();
    Bridge::HideAllUI();
    BridgeJoints::RefreshCaps();
    Bridge::Hide();
    // Shares the building time among the edges: 24 of them give 2.5 / 25 = 0.1 seconds each. The
    // extra 1 also prevents a division by zero for a bridge without edges.
    Bridge::Reveal(BuildingSeconds / static_cast<float>(BridgeEdges::m_Edges.size() + 1));
}

void BridgeShow::ShowCaption() {
    if (m_Title) m_Title->SetKey(m_Acts[m_Act].m_Title);
    const int cost = engine::RoundToInt(Budget::CalculateBridgeCost());
    if (m_Cost) m_Cost->SetText("$" + Utils::FormatIntegerWithCommas(cost));
    if (m_Caption) m_Caption->SetBool("visible", true);
}

void BridgeShow::Drive() {
    const ShowAct& act = m_Acts[m_Act];
    const bool waits = !HydraulicsPhases::m_Phases.empty();
    // With hydraulics the vehicle stands 3 metres before the bank; otherwise it approaches from 12
    // metres at full speed. For a gap of 10, that is x = -8 or x = -17.
    const engine::Vector3 start(-m_Gap / 2.0f - (waits ? 3.0f : 12.0f), m_GroundHeight);
    Vehicles::m_Spawns = {{act.m_Vehicle, start, waits ? 0.0f : act.m_Speed}};
    const engine::Vector3 bed(-m_Gap / 2.0f - 1.0f, m_WaterHeight - 20.0f);
    // Replaces the water of the previous act with one block, 20 metres deep and reaching 1 metre
    // under each bank.
    WaterBlocks::m_Blocks = {engine::Box::FromCorners(bed, {m_Gap / 2.0f + 1.0f, m_WaterHeight})};
    m_OverTime = 0.0f;
    m_HasShownOutcome = false;
    m_BoatWay = 0.0f;
    // SendVehicle itself starts phases from the second one on, so the count begins at 1.
    m_NextPhase = 1;
    m_PhasePause = 0.0f;
    InterfaceAudio::Play("ui_simulation_start");
    // Comes last, as the simulation needs the vehicle and the water set above.
    Bridge::StartSimulation();
}

// Where hydraulics move, the vehicle waits until they have done all that they do.
void BridgeShow::SendVehicle() {
    const auto& phases = HydraulicsPhases::m_Phases;
    // With two phases, m_NextPhase = 1 starts the second phase, 2 sends the vehicle off, and 3
    // means that nothing is left to do.
    if (phases.empty() || m_NextPhase > phases.size()) return;
    const auto* controller = Kelo::Physics::HydraulicController::instance();
    const bool moves = controller && controller->IsMoving();
    // Counts only while the hydraulics rest; each movement sets it back to 0.
    m_PhasePause = moves ? 0.0f : m_PhasePause + engine::Time::FrameTime();
    // Before anything else moves, the boat must have passed the bridge.
    const bool boatPasses = m_NextPhase == 1 && m_Acts[m_Act].m_Boat && m_BoatWay < BoatIsThrough;
    if (m_PhasePause < PauseSeconds || boatPasses) return;
    m_PhasePause = 0.0f;
    if (m_NextPhase < phases.size())
        phases[m_NextPhase]->StartSimulation();
    else if (KeloPhysics::Vehicle* vehicle = Traveller())
        vehicle->SetTargetVelocity(m_Acts[m_Act].m_Speed);
    m_NextPhase++;
}

void BridgeShow::PlaceBoat() {
    constexpr float Speed = 2.2f, Start = -2.9f, Turn = 9.0f;
    engine::SceneObject* boat = m_Acts[m_Act].m_Boat;
    if (!boat) return;
    boat->SetActive(m_Step == Step::Build || m_Step == Step::Drive);
    // Casts off after 0.4 seconds of rest, and then sails on although SendVehicle resets the
    // pause. Without phases the pause stays 0 during the drive, so the boat doesn't leave.
    const bool sails = m_BoatWay > 0.0f || (m_Step == Step::Drive && m_PhasePause > 0.5f * PauseSeconds);
    if (sails) m_BoatWay += Speed * engine::Time::FrameTime();
    // Through the bridge to the lake behind it, and out of sight to the left.
    const float depth = std::min(Start + m_BoatWay, Turn);
    // Stays 0 until the depth reaches Turn, after 11.9 metres. After 14 metres the depth is still
    // 9 and `aside` is -2.1.
    const float aside = std::min(Turn - (Start + m_BoatWay), 0.0f);
    const float time = engine::Time::UnscaledNow();
    boat->transform.SetPositionAndRotation({aside, m_WaterHeight + 0.05f * engine::Sin(1.7f * time), depth},
                                           engine::Quaternion::AboutZ(2.5f * engine::Sin(1.3f * time)));
}

bool BridgeShow::IsOver() const {
    const auto place = PlaceOfTraveller();
    // Over means 7 metres past the right bank, x > 12 for a gap of 10, or below the water. Without
    // a known place it isn't over, and LongestDrive ends the act.
    return place && (place->x > m_Gap / 2.0f + 7.0f || place->y < m_WaterHeight);
}

void BridgeShow::ShowOutcome() {
    constexpr float FlagAfterBridge = 1.9f;
    const auto place = PlaceOfTraveller();
    if (m_HasShownOutcome || !place) return;
    const float flag = m_Gap / 2.0f + FlagAfterBridge;
    // Half a metre above the surface, while IsOver waits for the surface itself, so the splash
    // isn't missed before the act ends.
    if (place->y < m_WaterHeight + 0.5f) {
        const engine::Vector3 surface(place->x, m_WaterHeight);
        if (const engine::SceneObject* splash = Prefabs::Instance().m_SplashBig)
            engine::SceneObject::CopyAt(*splash, surface);
        SimAudio::Play("sfx_water_splash_large", surface, true);
    } else if (place->x > flag) {
        if (m_Confetti) engine::SceneObject::CopyAt(*m_Confetti, {flag, m_GroundHeight + 1.5f, 1.5f});
        InterfaceAudio::Play("ui_pop");
    } else {
        // Nothing has been decided yet, so the flag stays false and the next frame looks again.
        return;
    }
    m_HasShownOutcome = true;
}

void BridgeShow::TakeDown(float share) {
    // A line that sweeps from the left bank to the right one: for a gap of 10, a share of 0.25
    // puts it at -2.5.
    const float front = engine::Lerp(-m_Gap / 2.0f, m_Gap / 2.0f, share);
    for (BridgeJoint* joint : BridgeJoints::m_Joints)
        if (joint->Position().x <= front) joint->Object().SetActive(false);
    // Follows the joints, because a rope goes once the nodes of its edge are no longer all active.
    for (const BridgeEdge* edge : BridgeEdges::m_Edges)
        if (!edge->NodesAreActive()) BridgeRopes::DisableRopeForEdge(*edge);
}

void BridgeShow::Clear() {
    Bridge::Clear();
    BridgeJoints::DestroyAll();
    // Drive takes any phase that exists as a reason to wait, so leftover ones would hold up the
    // vehicle of an act without hydraulics.
    HydraulicsPhases::DestroyAll();
    Vehicles::Clear();
}
