#include <algorithm>
#include <cmath>

#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/ToolLines.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/picking/Collider.h"
#include "engine/picking/Picking.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Line.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Element.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsLayers.h"
#include "game/GameStateManager.h"
#include "game/build/GameStateBuild.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "progress/CampaignTutorial.h"
#include "sim/GameStateSim.h"
#include "sim/hydraulics/HydraulicsListener.h"
#include "sim/vehicles/CrashListener.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "ui/GameUI.h"
#include "ui/build/tooltips/ToolTip.h"
#include "view/Cameras.h"
#include "view/GameLook.h"
#include "view/UtilsPicking.h"

// The part of GameStateBuild that shows what went wrong in the last run. A red box marks the edge that broke
// first, or a split joint that didn't close before that. It disappears when the player changes something
// there.

using engine::Vector2;

namespace {

// Counts the edges, anchors and objects of the level that a plate on the screen would cover. Water doesn't
// count.
size_t CountCovered(Vector2 middle, Vector2 size) {
    const engine::Vector3 low = Utils::GetWorldPointFromScreenPos(middle - size / 2.0f);
    const engine::Vector3 high = Utils::GetWorldPointFromScreenPos(middle + size / 2.0f);
    const engine::Rect plate = engine::Rect::FromCorners(low.XY(), high.XY());
    const auto isCovered = [&](const SandboxItem* item) {
        const engine::Collider* body = item->m_Colliders.empty() ? nullptr : item->m_Colliders.front().Get();
        if (!body || item->m_Type == SandboxItemType::WATER) return false;
        const engine::Box box = body->WorldBounds();
        return plate.Overlaps(engine::Rect::FromCorners(box.Min().XY(), box.Max().XY()));
    };
    return BridgeEdges::CollectEdgesInRect(plate).size() +
           static_cast<size_t>(std::ranges::count_if(SandboxItems::m_Items, isCovered));
}

// Finds a place for the text, above or below the marked piece and between the toolbars, where it covers as
// little as possible. Everything is in pixels.
Vector2 FindPlaceForWords(Vector2 piece, Vector2 size) {
    constexpr float Nearest = 1.25f, Farthest = 5.0f, Step = 0.25f;  // in heights of the text's plate
    constexpr float FromMiddleToBars = 0.33f;                        // in heights of the screen
    const float screen = engine::Screen::Size().y;
    Vector2 best = piece + Vector2(0.0f, Nearest * size.y);
    size_t fewest = CountCovered(best, size);
    for (float way = Nearest; way <= Farthest && fewest > 0; way += Step)
        for (const float side : {way, -way}) {
            const Vector2 place = piece + Vector2(0.0f, side * size.y);
            if (std::fabs(place.y / screen - 0.5f) > FromMiddleToBars) continue;
            const size_t hidden = CountCovered(place, size);
            if (hidden >= fewest) continue;
            fewest = hidden;
            best = place;
        }
    return best;
}

std::string DescribeCrash() {
    const CrashListener::Crash& crash = CrashListener::m_BeforeFirstBreak;
    std::string name;
    if (crash.m_Vehicle) name = GameStateSim::GetVehicleNameColorized(*crash.m_Vehicle);
    if (crash.m_Crossing)
        name = GameLook::MarkupForYellow(Localize::Get(crash.m_Crossing->m_DisplayNameLocKey));
    return *crash.m_Text ? Localize::Get(crash.m_Text, name) : "";
}

}  // namespace

void GameStateBuild::ShowFirstBreak() {
    if (CampaignTutorial::IsRunning()) return;
    const std::string& unclosed = HydraulicsListener::m_UnclosedJointGuid;
    if (!unclosed.empty() && !GameStateSim::m_LevelPassed)
        m_UnclosedJoint = BridgeJoints::FindByGuid(unclosed);
    if (m_UnclosedJoint && !m_SelectionBox) CreateFirstBreakBox(m_UnclosedJoint->Object(), {0.4f, 0.4f});

    if (!m_FirstBreakEdgeProxy) return;
    const BridgeEdgeProxy& broken = *m_FirstBreakEdgeProxy;
    if (broken.m_NodeA_Guid.empty() || broken.m_NodeB_Guid.empty()) return;
    // Edges of old files have no guid.
    m_FirstBreakEdge = broken.m_Guid.empty()
                           ? BridgeEdges::FindEnabledEdgeByJointGuids(broken.m_NodeA_Guid,
                                                                      broken.m_NodeB_Guid, broken.m_Material)
                           : BridgeEdges::FindByGuid(broken.m_Guid);
    // The mesh is 1 m long, and gets stretched together with the box.
    if (m_FirstBreakEdge && !m_SelectionBox)
        CreateFirstBreakBox(m_FirstBreakEdge->m_MeshRenderer->Object(), {0.45f, 0.3f});
}

void GameStateBuild::CreateFirstBreakBox(engine::SceneObject& frame, Vector2 halfSize) {
    m_SelectionBox = &ToolLines::Make("FirstBreak", Utils::RENDER_LAST_LAYER, {1.0f, 0.0f, 0.0f});
    m_SelectionBox->m_IsContinuous = false;
    m_SelectionBox->m_Frame = &frame;
    m_SelectionBox->SetRectangle({-halfSize.x, -halfSize.y, -5.0f}, {halfSize.x, halfSize.y, -5.0f});
    ToolLines::Show(m_SelectionBox, true);
    m_FirstBreakWords = ToolTip::Create("FirstBreak ToolTip");
    UpdateFirstBreak();
}

void GameStateBuild::UpdateFirstBreak() {
    if (!m_SelectionBox) return;
    const bool isThere =
        m_UnclosedJoint ? m_UnclosedJoint->IsActive() : m_FirstBreakEdge && m_FirstBreakEdge->IsActive();
    if (!isThere) return ClearFirstBreakEdge();
    constexpr float BeatsPerSecond = 1.0f, Width = 5.5f, Change = 1.5f;  // widths in pixels
    const float beat = engine::Sin(2.0f * engine::Pi * BeatsPerSecond * engine::Time::UnscaledNow());
    m_SelectionBox->m_Width = ToolLines::ScreenPixels((Width + Change * beat) * FIRSTBREAK_BOX_WIDTH);
    UpdateFirstBreakWords();
}

// The text explains the box. It disappears with the player's next press, so that it doesn't cover the bridge.
void GameStateBuild::UpdateFirstBreakWords() {
    ToolTip* words = m_FirstBreakWords;
    if (!words) return;
    if (engine::Input::AnyKeyWentDown()) return words->Object().Destroy();
    if (m_CameraInTransition || GameStateCommonInput::IgnoreKeyboardInput()) return words->DisableImmediate();
    words->Enable();
    words->ResetNoInputTimer();
    words->Set(m_UnclosedJoint ? DescribeUnclosedJoint() : DescribeFirstBreak());
    const engine::Element& plate = *words->m_RectTransform;
    const Vector2 size = plate.Size() * GameUI::m_Instance->m_RectTransform->PixelsPerUnit();
    const engine::Vector3 middle = m_UnclosedJoint ? m_UnclosedJoint->Position()
                                                   : m_FirstBreakEdge->m_MeshRenderer->WorldBounds().center;
    const Vector2 place = FindPlaceForWords(Cameras::MainCamera()->WorldToScreen(middle).XY(), size);
    words->SetScreenPosClamped(place, -plate.LocalRect().Center().x, -plate.LocalRect().Center().y);
}

// Says whether the edge was pulled, pushed or hit, because that tells the player what to improve.
std::string GameStateBuild::DescribeFirstBreak() {
    const std::string text = Localize::Get("UI_FIRST_BREAK"), crash = DescribeCrash();
    if (!crash.empty()) return text + "\n" + crash;
    if (m_FirstBreakStress == 0.0f) return text;
    return text + "\n" + Localize::Get(m_FirstBreakStress < 0.0f ? "UI_WAS_PULLED" : "UI_WAS_PUSHED");
}

// Says how wide the gap is, in centimetres. On the screen it is often too small to be seen.
std::string GameStateBuild::DescribeUnclosedJoint() {
    const float gap = HydraulicsListener::m_UnclosedJointGap;
    return Localize::Get("UI_STAYED_OPEN", std::to_string(engine::RoundToInt(100.0f * gap)));
}

void GameStateBuild::DestroyFirstBreakBox() {
    // The tooltip at the pointer may show the same text, see MaybeShowFirstBreakToolTip. If it currently
    // shows something else, that is set again in the next frame.
    if (m_SelectionBox && GameUI::m_Instance) GameUI::m_Instance->m_ToolTip->DisableImmediate();
    ToolLines::Destroy(m_SelectionBox);
    if (m_FirstBreakWords) m_FirstBreakWords->Object().Destroy();
}

void GameStateBuild::ClearFirstBreakEdge() {
    m_FirstBreakEdgeProxy.reset();
    m_FirstBreakEdge = nullptr;
    HydraulicsListener::m_UnclosedJointGuid.clear();
    m_UnclosedJoint = nullptr;
    DestroyFirstBreakBox();
}

void GameStateBuild::ClearFirstBreakAttachedToJoint(std::string_view jointGuid) {
    const auto isMeant = [&](const BridgeJoint* joint) { return joint && joint->m_Guid == jointGuid; };
    if (isMeant(m_UnclosedJoint)) return ClearFirstBreakEdge();
    if (!m_FirstBreakEdge || !(isMeant(m_FirstBreakEdge->m_JointA) || isMeant(m_FirstBreakEdge->m_JointB)))
        return;
    m_FirstBreakEdge->SetStressColor(0.0f);
    ClearFirstBreakEdge();
}

bool GameStateBuild::MaybeShowFirstBreakToolTip() {
    if (!GameInput::GetMouseButton(0) || GameStateManager::GetState() != GameState::BUILD ||
        !m_FirstBreakEdge || BridgeJointPlacement::m_SelectedJoint || BridgeJointMovement::m_SelectedJoint)
        return false;
    const engine::Ray ray = Cameras::MainCamera()->ScreenRay(GameInput::GetMousePosition());
    if (BridgeJointPlacement::GetJointUnderRay(ray) || Pistons::MouseIsOverPistonSlider() ||
        BridgeSprings::MouseIsOverSpringSlider())
        return false;
    engine::RayHit hits[MAX_FIRSTBREAK_RAYCAST_HITS];
    const size_t count = engine::Picking::CastRay(ray, hits, Utils::EDGE_LAYER_MASK);
    const auto isBroken = [](const engine::RayHit& hit) {
        return hit.collider->Object().GetInParents<BridgeEdge>() == m_FirstBreakEdge;
    };
    if (std::none_of(hits, hits + count, isBroken)) return false;
    GameUI::ToolTipEnable(DescribeFirstBreak());
    return true;
}
