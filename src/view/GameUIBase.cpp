/*
 * Holds the shared look of the game's interface and offers static helpers for the pointer, the
 * grid and colored text. The values are fields of the one instance, which Created() publishes, so
 * the pointer and rounding functions need it to exist. Pointer changes all end in SetPointer(),
 * which keeps the window's cursor and m_PointerMode in step. The text helpers wrap a string in
 * color tags and can run without the instance.
 */
#include "view/GameUIBase.h"

#include "engine/content/FieldValues.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/platform/Window.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "foundation/utils/UtilsColors.h"
#include "foundation/utils/UtilsNumbers.h"

FIELDS_OF(GameUIBase, m_JointColor, m_JointGreyScaleColor, m_JointOutlineColor, m_StaticJointColor,
          m_StaticJointOutlineColor, m_JointHightlightColor, m_StaticJointHightlightColor,
          m_JointOutlineHightlightColor, m_StaticJointOutlineHighlightColor, m_SplitJointColor,
          m_SplitJointHighlightColor, m_DynamicAnchorColor, m_EdgeSelectColor, m_EdgeHighlightColor,
          m_PlacementLineColor, m_PlacementLineErrorColor, m_PlacementCrosshairsColor,
          m_GroupSelectionBoxColor, m_GroupSelectionBoxOutlineColor, m_BlueprintBackgroundColor,
          m_BuildModeBackgroundColor, m_BuildModeWaterColor, m_SimModeWaterColor, m_CustomShapeDeleteColor,
          m_CustomShapeAddColor, m_CustomShapeDisabledColor, m_OutlineColor, m_BuildModeOutlineColor,
          m_OutlineHoverColor, m_OutlineSelectedColor, m_InputFieldSelectColor, m_TabDefaultColor,
          m_TabHoverColor, m_TabSelectedColor, m_YellowTextColor, m_GreenTextColor, m_RedTextColor,
          m_MenuSlotColor, m_MenuSlotHoverColor, m_StatusIconYellow, m_StatusIconGreen, m_StatusIconBlue,
          m_LeaderboardDefaultHighlightColor, m_LeaderboardSelfHighlightColor, m_BudgetTextGreen,
          m_BudgetTextRed, m_OverBudgetBackgroundColor, m_OverBudgetForegroundColor, m_GridSpacing,
          m_PlacementLineWidth, m_PlacementLineAnimSpeed, m_SelectionCircleDotsRotateDegreesPerSecond,
          m_ChalkOutlineWidth, m_PlacementLineTexture, m_ChalkLine, m_ChalkLineDashed, m_LineDashed,
          m_LineDotted, m_LineDashDotted, m_Watermark, m_PointerNormalTexture, m_PointerMoveTexture,
          m_PointerSelectToggleTexture, m_PointerEraseTexture, Optional, m_PlacementDot)

namespace {

// In pixels from the upper left corner of the texture.
constexpr engine::Vector2 ArrowHotSpot{2.0f, 2.0f};
// Used by the move pointer; the other three click near their upper left corner.
constexpr engine::Vector2 CrossHotSpot{16.0f, 16.0f};

}  // namespace

void GameUIBase::Created() {
    // The object created last becomes the instance, replacing an earlier one.
    m_Instance = this;
}

void GameUIBase::SetPointerMode(PointerMode mode) {
    // Skips setting the same cursor again. The mode starts as INVALID, so the first request for a
    // real mode gets through.
    if (mode == m_PointerMode) return;
    switch (mode) {
        case PointerMode::MOVE:
            return SetPointerMove();
        case PointerMode::NORMAL:
            return SetPointerNormal();
        case PointerMode::SELECT_TOGGLE:
            return SetPointerSelectToggle();
        case PointerMode::ERASE:
            return SetPointerErase();
        default:
            // INVALID ends up here when another mode is active; the pointer and the stored mode
            // stay as they are.
            engine::LogError("Unsupported pointer mode " + engine::NameOf(mode));
    }
}

void GameUIBase::SetPointerNormal() {
    SetPointer(PointerMode::NORMAL, m_Instance->m_PointerNormalTexture, ArrowHotSpot);
}

void GameUIBase::SetPointerMove() {
    SetPointer(PointerMode::MOVE, m_Instance->m_PointerMoveTexture, CrossHotSpot);
}

void GameUIBase::SetPointerSelectToggle() {
    SetPointer(PointerMode::SELECT_TOGGLE, m_Instance->m_PointerSelectToggleTexture, ArrowHotSpot);
}

void GameUIBase::SetPointerErase() {
    SetPointer(PointerMode::ERASE, m_Instance->m_PointerEraseTexture, ArrowHotSpot);
}

// The window gets a raw pointer, while the texture stays owned by the instance's field. Setting a
// cursor without going through here would leave m_PointerMode stale, and SetPointerMode() could
// then skip a change that is needed.
void GameUIBase::SetPointer(PointerMode mode, const Texture& cursor, engine::Vector2 hotSpot) {
    engine::Window::SetCursor(cursor.get(), hotSpot);
    m_PointerMode = mode;
}

// With a spacing of 0.25, 1.3 becomes 1.25 and 1.4 becomes 1.5.
float GameUIBase::RoundToNearestGridSquare(float value) {
    return Utils::RoundToNearestMultipleOf(value, m_Instance->m_GridSpacing);
}

// Snaps x and y and keeps z, so depth is preserved. With a spacing of 0.25, (1.3, 0.9, -2) becomes
// (1.25, 1, -2). Without an active grid the position comes back unchanged.
engine::Vector3 GameUIBase::SnapPosToGrid(engine::Vector3 worldPos) {
    if (!m_Grid || !m_Grid->IsActiveInTree()) return worldPos;
    return {RoundToNearestGridSquare(worldPos.x), RoundToNearestGridSquare(worldPos.y), worldPos.z};
}

std::string GameUIBase::MarkupForColor(const std::string& text, engine::Color color) {
    // ColorToHex() has to supply the whole opening tag, as only the closing one is added here. The
    // text goes in as it is, so tags inside it keep their meaning.
    return Utils::ColorToHex(color) + text + "</color>";
}

std::string GameUIBase::MarkupForYellow(const std::string& text) {
    return MarkupForColor(text, ColorOf(&GameUIBase::m_YellowTextColor));
}

std::string GameUIBase::MarkupForGreen(const std::string& text) {
    return MarkupForColor(text, ColorOf(&GameUIBase::m_GreenTextColor));
}

std::string GameUIBase::MarkupForRed(const std::string& text) {
    return MarkupForColor(text, ColorOf(&GameUIBase::m_RedTextColor));
}
