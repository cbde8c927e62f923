#pragma once

#include <memory>
#include <string>

#include "engine/math/Color.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Texture;
}
class Vehicle;

// What a press would do, shown by the shape of the pointer.
enum class PointerMode { INVALID = 0, MOVE = 1, NORMAL = 2, SELECT_TOGGLE = 3, ERASE = 4 };

// Colors, lines, the grid and the pointer: how the game draws the bridge, the level and the tools over them.
// GameUI inherits all of it and reads the values from content/panels/game_ui.json.
class GameUIBase : public engine::Component {
    FIELDS(GameUIBase)
    using Texture = std::shared_ptr<const engine::Texture>;

    static inline engine::Ref<GameUIBase> m_Instance;
    static inline engine::Ref<engine::SceneObject> m_Grid;  // joints snap to the grid while this is active
    // The vehicle whose tooltip is shown. Its flag and checkpoints are highlighted.
    static inline engine::Ref<Vehicle> m_VehicleWithActiveTooltip;

    // Colors of the bridge and of the tools that change it.
    engine::Color m_JointColor, m_JointGreyScaleColor, m_JointOutlineColor, m_StaticJointColor,
        m_StaticJointOutlineColor, m_JointHightlightColor, m_StaticJointHightlightColor,
        m_JointOutlineHightlightColor, m_StaticJointOutlineHighlightColor, m_SplitJointColor,
        m_SplitJointHighlightColor, m_DynamicAnchorColor, m_EdgeSelectColor, m_EdgeHighlightColor,
        m_PlacementLineColor, m_PlacementLineErrorColor, m_PlacementCrosshairsColor, m_GroupSelectionBoxColor,
        m_GroupSelectionBoxOutlineColor;
    // Colors of the level.
    engine::Color m_BlueprintBackgroundColor, m_BuildModeBackgroundColor, m_BuildModeWaterColor,
        m_SimModeWaterColor, m_CustomShapeDeleteColor, m_CustomShapeAddColor, m_CustomShapeDisabledColor,
        m_OutlineColor, m_BuildModeOutlineColor, m_OutlineHoverColor, m_OutlineSelectedColor;
    // Colors of panels.
    engine::Color m_InputFieldSelectColor, m_TabDefaultColor, m_TabHoverColor, m_TabSelectedColor,
        m_YellowTextColor, m_GreenTextColor, m_RedTextColor, m_MenuSlotColor, m_MenuSlotHoverColor,
        m_StatusIconYellow, m_StatusIconGreen, m_StatusIconBlue, m_LeaderboardDefaultHighlightColor,
        m_LeaderboardSelfHighlightColor, m_BudgetTextGreen, m_BudgetTextRed, m_OverBudgetBackgroundColor,
        m_OverBudgetForegroundColor;

    float m_GridSpacing = 0.25f;
    // In pixels at an orthographic size of 1; thinner when the view is wider.
    float m_PlacementLineWidth = 30.0f;
    float m_PlacementLineAnimSpeed = 2.0f;  // in lengths of the texture per second
    float m_SelectionCircleDotsRotateDegreesPerSecond = 6.0f;
    float m_ChalkOutlineWidth = 3.0f;  // in pixels at an orthographic size of 10
    engine::Ref<engine::SceneObject> m_PlacementDot;
    Texture m_PlacementLineTexture, m_ChalkLine, m_ChalkLineDashed, m_LineDashed, m_LineDotted,
        m_LineDashDotted, m_Watermark;
    Texture m_PointerNormalTexture, m_PointerMoveTexture, m_PointerSelectToggleTexture, m_PointerEraseTexture;

    // The pointer.
    static PointerMode GetPointerMode() { return m_PointerMode; }
    static void SetPointerMode(PointerMode mode);
    static void SetPointerNormal();
    static void SetPointerMove();
    static void SetPointerSelectToggle();
    static void SetPointerErase();

    // The grid.
    static float RoundToNearestGridSquare(float value);
    static engine::Vector3 SnapPosToGrid(engine::Vector3 worldPos);

    // Rich text in one color.
    static std::string MarkupForColor(const std::string& text, engine::Color color);
    static std::string MarkupForYellow(const std::string& text);
    static std::string MarkupForGreen(const std::string& text);
    static std::string MarkupForRed(const std::string& text);

    // Shared colors. White before the GameUI exists.
    static engine::Color JointColor() { return ColorOf(&GameUIBase::m_JointColor); }
    static engine::Color JointGreyScaleColor() { return ColorOf(&GameUIBase::m_JointGreyScaleColor); }
    static engine::Color JointOutlineColor() { return ColorOf(&GameUIBase::m_JointOutlineColor); }
    static engine::Color StaticJointColor() { return ColorOf(&GameUIBase::m_StaticJointColor); }
    static engine::Color StaticJointOutlineColor() { return ColorOf(&GameUIBase::m_StaticJointOutlineColor); }
    static engine::Color JointHightlightColor() { return ColorOf(&GameUIBase::m_JointHightlightColor); }
    static engine::Color StaticJointHightlightColor() {
        return ColorOf(&GameUIBase::m_StaticJointHightlightColor);
    }
    static engine::Color JointOutlineHightlightColor() {
        return ColorOf(&GameUIBase::m_JointOutlineHightlightColor);
    }
    static engine::Color StaticJointOutlineHighlightColor() {
        return ColorOf(&GameUIBase::m_StaticJointOutlineHighlightColor);
    }
    static engine::Color SplitJointColor() { return ColorOf(&GameUIBase::m_SplitJointColor); }
    static engine::Color SplitJointHighlightColor() {
        return ColorOf(&GameUIBase::m_SplitJointHighlightColor);
    }
    static engine::Color DynamicAnchorColor() { return ColorOf(&GameUIBase::m_DynamicAnchorColor); }
    static engine::Color EdgeSelectColor() { return ColorOf(&GameUIBase::m_EdgeSelectColor); }
    static engine::Color PlacementLineColor() { return ColorOf(&GameUIBase::m_PlacementLineColor); }
    static engine::Color PlacementLineErrorColor() { return ColorOf(&GameUIBase::m_PlacementLineErrorColor); }
    static engine::Color GroupSelectionBoxColor() { return ColorOf(&GameUIBase::m_GroupSelectionBoxColor); }
    static engine::Color GroupSelectionBoxOutlineColor() {
        return ColorOf(&GameUIBase::m_GroupSelectionBoxOutlineColor);
    }
    static engine::Color OverBudgetBackgroundColor() {
        return ColorOf(&GameUIBase::m_OverBudgetBackgroundColor);
    }
    static engine::Color OverBudgetForegroundColor() {
        return ColorOf(&GameUIBase::m_OverBudgetForegroundColor);
    }
    static engine::Color YellowHighlight() { return ColorOf(&GameUIBase::m_YellowTextColor); }
    static engine::Color EdgeJointSelectorHoverColor() { return ColorOf(&GameUIBase::m_EdgeHighlightColor); }
    static engine::Color BudgetTextGreen() { return ColorOf(&GameUIBase::m_BudgetTextGreen); }
    static engine::Color BudgetTextRed() { return ColorOf(&GameUIBase::m_BudgetTextRed); }

    void Created() override;

  private:
    static void SetPointer(PointerMode mode, const Texture& cursor, engine::Vector2 hotSpot);
    static engine::Color ColorOf(engine::Color GameUIBase::*color) {
        return m_Instance ? m_Instance.Get()->*color : engine::Color::White();
    }

    static inline PointerMode m_PointerMode = PointerMode::INVALID;
};
