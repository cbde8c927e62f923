#include <cmath>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/edges/Obstacles.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/render/Camera.h"
#include "engine/ui/Element.h"
#include "foundation/Lives.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "game/GameSettings.h"
#include "game/input/GameInput.h"
#include "level/WorldBounds.h"
#include "progress/CampaignTutorial.h"
#include "ui/GameUI.h"
#include "ui/build/help/Tips.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/menus/ActivePanels.h"
#include "view/Cameras.h"
#include "view/PIP_Camera.h"
#include "view/PictureOptions.h"
#include "view/UtilsPicking.h"

// Price, length and slope of the edge that is being drawn, and why it won't come to be.

using engine::Vector3;

namespace {

// Against the horizon, whether the edge runs to the left or to the right.
float SlopeDegrees(Vector3 way) {
    return engine::Atan2(way.y, std::fabs(way.x)) * engine::RadiansToDegrees;
}

OfLevel<std::string> Refusal{};
OfLevel<Vector3> RefusedPlace{};
OfLevel<float> RefusalEnd{0.0f};

void PlaceAbove(ToolTip& toolTip, engine::Vector2 screenPos) {
    const engine::Element& box = *toolTip.m_RectTransform;
    const engine::Vector2 offset = engine::Vector2(0.0f, 1.25f * box.Size().y) - box.LocalRect().Center();
    toolTip.SetScreenPosClamped(screenPos, offset.x, offset.y);
}

void ShowRefusal(ToolTip& toolTip) {
    toolTip.Enable();
    toolTip.ResetNoInputTimer();
    toolTip.Set(GameUI::MarkupForColor(Refusal, GameUI::BudgetTextRed()));
    PlaceAbove(toolTip, Cameras::MainCamera()->WorldToScreen(RefusedPlace).XY());
}

}  // namespace

void BridgeJointPlacement::UpdatePlacementTooltip() {
    const PIP_Camera* magnifier = Cameras::m_Instance ? Cameras::m_Instance->m_PIP_Camera.Get() : nullptr;
    const bool isMagnified = magnifier && magnifier->m_MainCamera->IsEnabled();
    ToolTip* toolTip = GameUI::m_Instance->m_BuildToolTip;
    if (!toolTip || (PIP_Camera::Option() != PipOption::Off && !isMagnified)) return;
    toolTip->Enable();
    if (isMagnified) {
        toolTip->Set(GetPlacementTooltipText());
        return PlaceAbove(*toolTip, magnifier->GetPipCenterScreenPos());  // clear of the dot in its middle
    }
    const std::string hidden = Tips::WordsToRead();
    toolTip->Set(GetPlacementTooltipText() + (hidden.empty() ? "" : "\n" + hidden));
    GameUI::ClearMessages();
    GameUI::ForceToolTipToTopCenter(*toolTip);
}

void BridgeJointPlacement::HidePlacementTooltip() {
    ToolTip* toolTip = GameUI::m_Instance ? GameUI::m_Instance->m_BuildToolTip.Get() : nullptr;
    if (!toolTip) return;
    if (GameInput::GetMouseButtonDown(0) || ActivePanels::AnyTakesKeys()) ForgetRefusal();
    if (engine::Time::UnscaledNow() < RefusalEnd) return ShowRefusal(*toolTip);
    if (toolTip->Object().IsActive()) Tips::ShowWordsToRead();
    toolTip->DisableImmediate();
}

void BridgeJointPlacement::NoteRefusal(const std::string& reason) {
    constexpr float Seconds = 5.0f;
    if (CampaignTutorial::IsRunning()) return;
    Refusal = reason;
    RefusedPlace = GetPlacementPos();
    RefusalEnd = engine::Time::UnscaledNow() + Seconds;
}

void BridgeJointPlacement::ForgetRefusal() {
    RefusalEnd = 0.0f;
}

std::string BridgeJointPlacement::GetPlacementTooltipText() {
    const BridgeMaterial* material = BridgeMaterials::GetMaterial(Bridge::m_BuildMaterialType);
    if (!m_SelectedJoint || !material) return "";
    const Vector3 start = m_SelectedJoint->Position();
    float automatic = 0.0f;
    for (const BridgeJoint* joint : m_TriangulateJoints)
        if (joint) automatic += Distance(joint->Position(), GetPlacementDotPos());
    const float length = Distance(start, GetPlacementPos()) + automatic;
    const auto price = [&](float metres) {
        return Utils::FormatCash(engine::RoundToInt(metres * material->m_PricePerMeter));
    };

    std::string text = price(length) + "  " + Utils::FormatTwoDecimalPlaces(length) + "m  " +
                       Utils::FormatAngle(SlopeDegrees(GetPlacementPos() - start));
    const Vector3 pointer = Utils::GetWorldPointFromScreenPos(GameInput::GetMousePosition());
    const float wanted = Distance(start, GameUI::SnapPosToGrid(pointer));
    if (wanted > Reach()) text += "  [" + Utils::FormatTwoDecimalPlaces(wanted) + "]";
    if (automatic > 0.0f)
        text += "\n" + Localize::Get("UI_AUTOMATIC_SHARE", GameUI::MarkupForYellow(price(automatic)));
    const char* key = wanted > Reach() ? "UI_OUT_OF_REACH" : m_WhyTriangleStaysOpen;
    const std::string limit = *key ? BridgeMaterials::SayLimit(key, Bridge::m_BuildMaterialType) : "";
    const bool isRefused = !m_ReleaseWouldDraw && !CampaignTutorial::IsRunning();
    const std::string reason = isRefused ? WhyReleaseWouldDrawNothing() : "";
    if (limit != reason && !limit.empty()) text += "\n" + limit;
    if (isRefused) text += "\n" + GameUI::MarkupForColor(reason, GameUI::BudgetTextRed());
    return text;
}

std::string BridgeJointPlacement::WhyReleaseWouldDrawNothing() {
    const BridgeMaterialType material = Bridge::m_BuildMaterialType;
    const Vector3 end = GetPlacementPos();
    const BridgeJoint* endJoint = BridgeJoints::FindClosestJointWithin(end.XY(), GameSettings::NodeRadius());
    if (!Budget::HasMaterialLeft(material)) return BridgeMaterials::SayLimit("UI_NONE_LEFT", material);
    if (!Budget::CanAffordEdge(Distance(m_SelectedJoint->Position(), end), material))
        return Localize::Get("UI_TOO_EXPENSIVE");
    if (m_SelectedJoint->HasMaxEdges() || (endJoint && endJoint->HasMaxEdges()))
        return Localize::Get("UI_MAX_EDGE_CONNECTIONS",
                             Utils::FormatInteger(BridgeJoints::MAX_EDGES_PER_JOINT));
    const BridgeJoint* beyond = BridgeJoints::FindClosestJointWithin(end.XY(), GameSettings::NodeDiameter());
    if (beyond && Distance(m_SelectedJoint->Position(), beyond->Position()) > Reach())
        return BridgeMaterials::SayLimit("UI_OUT_OF_REACH", material);
    if (!WorldBounds::Contains(end.XY())) return Localize::Get("UI_WORLDS_END");
    const char* obstacle = FindRoadObstacle(m_SelectedJoint->Position(), end, material,
                                            BridgeMaterials::GetCollisionRadius(material));
    if (!obstacle && !endJoint) obstacle = FindJointObstacle(end);
    return Localize::Get(obstacle ? obstacle : beyond ? "UI_TOO_NEAR_JOINT" : "UI_IN_THE_WAY");
}
