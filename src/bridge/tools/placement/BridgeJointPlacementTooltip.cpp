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
#include "view/GameLook.h"
#include "view/PIP_Camera.h"
#include "view/PictureOptions.h"
#include "view/ScreenMessage.h"
#include "view/UtilsPicking.h"

// The part of BridgeJointPlacement for the tooltip of the edge that is being drawn: its price, length and
// slope, and why it can't be built.

using engine::Vector3;

namespace {

// The slope against the horizon, -90 to 90, no matter whether the edge leads to the left or to the right.
float SlopeDegrees(Vector3 way) {
    return engine::Atan2(way.y, std::fabs(way.x)) * engine::RadiansToDegrees;
}

// Whether the box hides the joint under the fingertip. A box that has made way for it comes back only when
// the finger is far away, not each time it trembles.
bool IsInTheWay(const engine::Element& box, bool madeWay) {
    const float room = (madeWay ? 8.0f : 4.0f) * engine::Device::PixelsPerMillimeter();
    const engine::Rect place = box.PixelRect();
    const engine::Vector2 margin(room, room);
    return engine::Rect::FromCorners(place.Min() - margin, place.Max() + margin)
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
    const bool madeWay = (box.PixelRect().Center().x < screen.x / 2.0f) != (middle.x < screen.x / 2.0f);
    toolTip.SetScreenPosClamped(middle + engine::Vector2(0.0f, toEdge), offset.x, offset.y);
    if (engine::Input::IsFinger() && IsInTheWay(box, madeWay))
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
    if (PIP_Camera::IsShown()) return SayAtMagnifier(GetPlacementTooltipText());
    if (!toolTip || PIP_Camera::Option() != PipOption::Off) return;
    toolTip->Enable();
    SetWidth(*toolTip, std::nullopt);
    toolTip->Set(GetPlacementTooltipText());
    GameUI::ForceToolTipToTopCenter(*toolTip);
}

void BridgeJointPlacement::SayAtMagnifier(const std::string& text) {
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

void BridgeJointPlacement::NoteRefusal(const char* reason, const Stroke& stroke) {
    constexpr float Seconds = 5.0f;
    ScreenMessage::ShowRefusal(SayWhy(reason, stroke.material), Seconds, !stroke.BuildsEdge());
}

std::string BridgeJointPlacement::GetPlacementTooltipText() {
    const BridgeMaterial* material = BridgeMaterials::GetMaterial(m_Stroke.material);
    if (!m_Stroke.start || !material) return "";
    const Vector3 start = m_Stroke.start->Position(), end = m_Stroke.end;
    float automatic = 0.0f;
    for (const BridgeJoint* joint : m_Stroke.closing) automatic += Distance(joint->Position(), end);
    const float length = Distance(start, end) + automatic;
    const float price = m_Stroke.existsAlready ? 0.0f : material->m_PricePerMeter;
    const auto cash = [](float cost) { return Utils::FormatCash(engine::RoundToInt(cost)); };
    const auto costOf = [&](float metres) {
        return cash(metres * price) + "  " + Utils::FormatTwoDecimalPlaces(metres) + "m";
    };

    std::string text = costOf(length) + "  " + Utils::FormatAngle(SlopeDegrees(end - start));
    const auto addLine = [&](const std::string& line) { text += "\n" + line; };
    const Vector3 pointer = Utils::GetWorldPointFromScreenPos(GameInput::GetMousePosition());
    const float wanted = Distance(start, GameLook::SnapPosToGrid(pointer));
    const bool isFar = !m_Stroke.isStill && wanted > Reach();
    // On a phone's narrow box, the line below says it in words.
    if (isFar && !engine::Device::IsPhone()) text += "  [" + Utils::FormatTwoDecimalPlaces(wanted) + "]";
    if (automatic > 0.0f)
        addLine(Localize::Get("UI_AUTOMATIC_SHARE", GameLook::MarkupForYellow(costOf(automatic))));
    const int left = Budget::GetMaterialLeft(m_Stroke.material);
    if (automatic > 0.0f && left != Budget::UNLIMITED_MATERIAL_BUDGET)
        addLine(Localize::Get("UI_PIECES_LEFT", BridgeMaterials::GetLocalizedName(m_Stroke.material),
                              std::to_string(left - m_Stroke.CountPieces(m_Stroke.material))));
    if (m_Stroke.BuildsEdge() && m_Stroke.replaced)
        addLine(Localize::Get("UI_LESS_OLD_PIECE",
                              GameLook::MarkupForYellow(cash(m_Stroke.replaced->GetCost()))));

    // What limits the stroke, or in red why it can't be built. If the pen goes on by itself, neither matters.
    const bool goesOn = isFar && PointerAsksForAutoDraw() && m_Stroke.MovesPen();
    const bool isShort = isFar && !(m_HoverJoint && m_Stroke.joint == m_HoverJoint);
    if (isShort && !goesOn && !m_Stroke.refusal)
        addLine(Localize::Get("UI_TOO_FAR", Utils::FormatShortest(Reach())));
    if (m_Stroke.whyOpen && !m_Stroke.uncut)
        addLine(Localize::Get("UI_TRIANGLE_OPEN") + "\n" + SayWhy(m_Stroke.whyOpen, m_Stroke.material));
    if (m_Stroke.uncut) addLine(SayWhy("UI_ONE_MORE_TO_JOIN", m_Stroke.uncut->GetMaterialType()));
    if (m_Stroke.refusal && !goesOn)
        addLine(GameLook::MarkupForRed(SayWhy(m_Stroke.refusal, m_Stroke.material)));
    return text;
}
