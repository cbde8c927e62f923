#include <cmath>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/math/Numbers.h"
#include "engine/render/Camera.h"
#include "engine/ui/Element.h"
#include "foundation/utils/UtilsFormat.h"
#include "game/input/GameInput.h"
#include "ui/GameUI.h"
#include "ui/build/tooltips/ToolTip.h"
#include "view/Cameras.h"
#include "view/PIP_Camera.h"
#include "view/PictureOptions.h"
#include "view/UtilsPicking.h"

// Price, length and slope of the edge that is being drawn.

using engine::Vector3;

namespace {

// Against the horizon, whether the edge runs to the left or to the right.
float SlopeDegrees(Vector3 way) {
    return engine::Atan2(way.y, std::fabs(way.x)) * engine::RadiansToDegrees;
}

}  // namespace

void BridgeJointPlacement::UpdatePlacementTooltip() {
    const PIP_Camera* magnifier = Cameras::m_Instance ? Cameras::m_Instance->m_PIP_Camera.Get() : nullptr;
    const bool isMagnified = magnifier && magnifier->m_MainCamera->IsEnabled();
    ToolTip* toolTip = GameUI::m_Instance->m_BuildToolTip;
    if (!toolTip || (PIP_Camera::Option() != PipOption::Off && !isMagnified)) return;
    toolTip->Enable();
    toolTip->Set(GetPlacementTooltipText());
    if (!isMagnified) {
        GameUI::ClearMessages();
        return GameUI::ForceToolTipToTopCenter(*toolTip);
    }
    // Centred, and clear of the dot in the magnifier's middle.
    const engine::Element& box = *toolTip->m_RectTransform;
    const engine::Vector2 offset = engine::Vector2(0.0f, 1.25f * box.Size().y) - box.LocalRect().Center();
    toolTip->SetScreenPosClamped(magnifier->GetPipCenterScreenPos(), offset.x, offset.y);
}

void BridgeJointPlacement::HidePlacementTooltip() {
    if (GameUI::m_Instance && GameUI::m_Instance->m_BuildToolTip)
        GameUI::m_Instance->m_BuildToolTip->DisableImmediate();
}

std::string BridgeJointPlacement::GetPlacementTooltipText() {
    const BridgeMaterial* material = BridgeMaterials::GetMaterial(Bridge::m_BuildMaterialType);
    if (!m_SelectedJoint || !material) return "";
    const Vector3 start = m_SelectedJoint->Position();
    float length = Distance(start, GetPlacementPos());
    for (const BridgeJoint* joint : m_TriangulateJoints)
        if (joint) length += Distance(joint->Position(), GetPlacementDotPos());

    std::string text = Utils::FormatCash(engine::RoundToInt(length * material->m_PricePerMeter)) + "  " +
                       Utils::FormatTwoDecimalPlaces(length) + "m  " +
                       Utils::FormatAngle(SlopeDegrees(GetPlacementPos() - start));
    const Vector3 pointer = Utils::GetWorldPointFromScreenPos(GameInput::GetMousePosition());
    const float wanted = Distance(start, GameUI::SnapPosToGrid(pointer));
    if (wanted > Reach()) text += "  [" + Utils::FormatTwoDecimalPlaces(wanted) + "]";
    return text;
}
