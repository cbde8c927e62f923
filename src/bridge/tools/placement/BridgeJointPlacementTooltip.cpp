#include <cmath>
#include <optional>

#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/EdgeRules.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Device.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "input/GameInput.h"
#include "ui/GameUI.h"
#include "ui/build/tooltips/ToolTip.h"
#include "view/Cameras.h"
#include "view/GameUIBase.h"
#include "view/GraphicsSettings.h"
#include "view/PIP_Camera.h"
#include "view/ScreenMessage.h"
#include "view/UtilsPicking.h"

// The part of BridgeJointPlacement for the tooltip of the edge that is being drawn: its price, length and
// slope, and why it can't be built.

using engine::Vector3;

namespace {

// The slope against the horizon, -90 to 90, no matter whether the edge leads to the left or to the right.
float SlopeDegrees(Vector3 edge) {
    return engine::Atan2(edge.y, std::fabs(edge.x)) * engine::RadiansToDegrees;
}

// A box that was moved away from the finger comes back only when the finger is far away, not each time it
// trembles.
bool CoversFinger(const engine::Element& box, bool wasMoved) {
    const float room = (wasMoved ? 8.0f : 4.0f) * engine::Device::PixelsPerMillimeter();
    const engine::Rect rect = box.PixelRect();
    const engine::Vector2 margin(room, room);
    return engine::Rect::FromCorners(rect.Min() - margin, rect.Max() + margin)
        .Contains(GameInput::GetMousePosition());
}

// Below the magnifier, or above it if that is in the lower half of the screen. The box is as wide as the
// magnifier, so it hides nothing beside it. If it would hide the joint, it stands across the screen.
void PlaceAtMagnifier(ToolTip& toolTip, const PIP_Camera& magnifier) {
    constexpr float Gap = 12.0f;
    const engine::Element& box = *toolTip.m_RectTransform;
    const engine::Vector2 middle = magnifier.GetPipCenterScreenPos(), screen = engine::Screen::Size();
    const float side = middle.y > screen.y / 2.0f ? -1.0f : 1.0f;
    const float toEdge = side * screen.y * magnifier.m_MainCamera->m_Viewport.height / 2.0f;
    const engine::Vector2 offset =
        engine::Vector2(0.0f, side * (Gap + box.Size().y / 2.0f)) - box.LocalRect().Center();
    const bool wasMoved = (box.PixelRect().Center().x < screen.x / 2.0f) != (middle.x < screen.x / 2.0f);
    toolTip.SetScreenPosClamped(middle + engine::Vector2(0.0f, toEdge), offset.x, offset.y);
    if (engine::Input::IsFinger() && CoversFinger(box, wasMoved))
        toolTip.SetScreenPosClamped({screen.x - middle.x, middle.y - toEdge}, offset.x,
                                    offset.y - side * Gap);
}

// Without a width, the box is as wide as its longest line.
void SetWidth(ToolTip& toolTip, std::optional<float> width) {
    engine::Element& box = *toolTip.m_RectTransform;
    box.m_Fit = width ? engine::Element::Fit::Height : engine::Element::Fit::Both;
    toolTip.m_Text->m_Wraps = width.has_value();
    if (width) box.SetSize({*width, box.Size().y});
}

}  // namespace

void BridgeJointPlacement::UpdatePlacementTooltip() {
    ToolTip* toolTip = GameUI::m_Instance->m_BuildToolTip;
    if (PIP_Camera::IsShown()) return ShowTooltipAtMagnifier(GetPlacementTooltipText());
    if (!toolTip || PIP_Camera::Option() != PipOption::Off) return;
    toolTip->Enable();
    SetWidth(*toolTip, std::nullopt);
    toolTip->Set(GetPlacementTooltipText());
    GameUI::ForceToolTipToTopCenter(*toolTip);
}

void BridgeJointPlacement::ShowTooltipAtMagnifier(const std::string& text) {
    const PIP_Camera& magnifier = *Cameras::m_Instance->m_PIP_Camera;
    const GameUI& ui = *GameUI::m_Instance;
    if (!ui.m_BuildToolTip) return;
    ui.m_BuildToolTip->Enable();
    SetWidth(*ui.m_BuildToolTip, magnifier.m_BorderCam->m_Viewport.width * ui.m_RectTransform->Size().x);
    ui.m_BuildToolTip->Set(text);
    PlaceAtMagnifier(*ui.m_BuildToolTip, magnifier);
}

void BridgeJointPlacement::HideTooltip() {
    ToolTip* toolTip = GameUI::m_Instance ? GameUI::m_Instance->m_BuildToolTip.Get() : nullptr;
    if (toolTip) toolTip->DisableImmediate();
}

void BridgeJointPlacement::ShowFailureReason(const char* reason, const PlacementPlan& plan) {
    constexpr float Seconds = 5.0f;
    ScreenMessage::ShowFailureReason(DescribeFailureReason(reason, plan.material), Seconds,
                                     !plan.BuildsEdge());
}

std::string BridgeJointPlacement::GetPlacementTooltipText() {
    const BridgeMaterial* material = BridgeMaterials::GetMaterial(m_Plan.material);
    if (!m_Plan.start || !material) return "";
    const Vector3 start = m_Plan.start->Position(), end = m_Plan.end;
    float automatic = 0.0f;
    for (const BridgeJoint* joint : m_Plan.triangulateJoints) automatic += Distance(joint->Position(), end);
    const float length = Distance(start, end) + automatic;
    const float price = m_Plan.existsAlready ? 0.0f : material->m_PricePerMeter;
    const auto cash = [](float cost) { return Utils::FormatCash(engine::RoundToInt(cost)); };
    const auto costOf = [&](float metres) {
        return cash(metres * price) + "  " + Utils::FormatTwoDecimalPlaces(metres) + "m";
    };

    std::string text = costOf(length) + "  " + Utils::FormatAngle(SlopeDegrees(end - start));
    const auto addLine = [&](const std::string& line) { text += "\n" + line; };
    const Vector3 pointer = Utils::GetWorldPointFromScreenPos(GameInput::GetMousePosition());
    const float wanted = Distance(start, GameUIBase::SnapPosToGrid(pointer));
    const bool isFar = !m_Plan.isAtStart && wanted > Reach();
    // On a phone's narrow box, the line below says it in words.
    if (isFar && !engine::Device::IsPhone()) text += "  [" + Utils::FormatTwoDecimalPlaces(wanted) + "]";
    if (automatic > 0.0f)
        addLine(Localize::Get("UI_AUTOMATIC_SHARE", GameUIBase::MarkupForYellow(costOf(automatic))));
    const int left = Budget::GetMaterialLeft(m_Plan.material);
    if (automatic > 0.0f && left != Budget::UNLIMITED_MATERIAL_BUDGET)
        addLine(Localize::Get("UI_PIECES_LEFT", BridgeMaterials::GetLocalizedName(m_Plan.material),
                              std::to_string(left - m_Plan.CountPieces(m_Plan.material))));
    if (m_Plan.BuildsEdge() && m_Plan.replaced)
        addLine(Localize::Get("UI_LESS_OLD_PIECE",
                              GameUIBase::MarkupForYellow(cash(m_Plan.replaced->GetCost()))));

    // What limits the edge, or in red why it can't be built. If MaybeAutoDraw is about to build it, neither
    // matters.
    const bool isAutoDrawing = isFar && ShouldAutoDraw() && m_Plan.SelectsEnd();
    const bool isShortened = isFar && !(m_HoverJoint && m_Plan.joint == m_HoverJoint);
    if (isShortened && !isAutoDrawing && !m_Plan.failureReason)
        addLine(Localize::Get("UI_TOO_FAR", Utils::FormatShortest(Reach())));
    if (m_Plan.triangulateFailureReason && !m_Plan.unaffordableSplit)
        addLine(Localize::Get("UI_TRIANGLE_OPEN") + "\n" +
                DescribeFailureReason(m_Plan.triangulateFailureReason, m_Plan.material));
    if (m_Plan.unaffordableSplit)
        addLine(DescribeFailureReason("UI_ONE_MORE_TO_JOIN", m_Plan.unaffordableSplit->GetMaterialType()));
    if (m_Plan.failureReason && !isAutoDrawing)
        addLine(GameUIBase::MarkupForRed(DescribeFailureReason(m_Plan.failureReason, m_Plan.material)));
    return text;
}
