/*
 * Gives the rest of the game one place to get the interface's colors, grid spacing, pop-ups and
 * pointer mode. The static color getters pass through ColorOf to the fields of m_Instance, which
 * Created sets, so callers need not hold or check the instance themselves. The grid object and the
 * pointer mode are static and don't depend on the instance. Snapping needs both: the grid decides
 * whether to snap, the instance says how far apart the steps are.
 */
#pragma once

#include <memory>
#include <string>

#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Label;
class Texture;
}  // namespace engine
class Panel_PopUpInputField;
class Panel_PopUpMessage;
class Panel_PopUpTwoChoices;
class Panel_PopUpWarning;
class ToolTip;

// What the pointer does to the bridge.
enum class PointerMode { INVALID = 0, MOVE = 1, NORMAL = 2, SELECT_TOGGLE = 3, ERASE = 4 };

// The root of the game's interface: every window, and what they all share.
class GameUI : public engine::Component {
    FIELDS(GameUI)
    static inline engine::Ref<GameUI> m_Instance;

    static constexpr float DOUBLE_CLICK_THRESHOLD_SECONDS = 0.5f;
    static constexpr float AUTOSCROLL_START_DELAY = 0.4f;
    static constexpr float AUTOSCROLL_DELAY = 0.075f;

    engine::Ref<Panel_PopUpMessage> m_PopUpMessage;
    engine::Ref<Panel_PopUpTwoChoices> m_PopUpTwoChoices;
    engine::Ref<Panel_PopUpWarning> m_PopUpWarning;
    engine::Ref<Panel_PopUpInputField> m_PopUpInputField;

    engine::Color m_InputFieldSelectColor;
    engine::Color m_TabDefaultColor;
    engine::Color m_TabHoverColor;
    engine::Color m_TabSelectedColor;
    engine::Color m_YellowTextColor;
    // In world units. RoundToNearestGridSquare snaps to multiples of it, and GridLines multiplies
    // it by its own number of squares, so a change moves what snaps and what is drawn together.
    // With 0.25, a GridLines of four squares draws a line every 1.0 units.
    float m_GridSpacing = 0.25f;
    // The bridge's colors while the player builds.
    engine::Color m_BudgetTextGreen, m_BudgetTextRed, m_EdgeSelectColor, m_PlacementLineColor,
        m_PlacementLineErrorColor, m_JointColor, m_JointGreyScaleColor, m_JointOutlineColor,
        m_StaticJointOutlineColor, m_JointHightlightColor, m_StaticJointHightlightColor,
        m_SplitJointHighlightColor, m_JointOutlineHightlightColor, m_StaticJointOutlineHighlightColor,
        m_SplitJointColor, m_StaticJointColor, m_DynamicAnchorColor, m_EdgeHighlightColor;
    std::shared_ptr<const engine::Texture> m_ChalkLine;
    float m_ChalkOutlineWidth = 3.0f;

    // While this is empty, SnapPosToGrid returns positions unchanged.
    static inline engine::Ref<engine::SceneObject> m_Grid;  // what is placed snaps to it while it shows

    // Change it through SetPointerMode, which rejects values outside MOVE to ERASE. A direct
    // assignment skips that check.
    static inline PointerMode m_PointerMode = PointerMode::NORMAL;
    // A constant rather than a field, so HighlightIcon can use it without an instance.
    static constexpr engine::Color YellowHighlight = engine::Color::FromBytes(255, 235, 4);

    // White while there is no interface.
    static engine::Color BudgetTextGreen() { return ColorOf(&GameUI::m_BudgetTextGreen); }
    static engine::Color BudgetTextRed() { return ColorOf(&GameUI::m_BudgetTextRed); }
    static engine::Color EdgeSelectColor() { return ColorOf(&GameUI::m_EdgeSelectColor); }
    static engine::Color PlacementLineColor() { return ColorOf(&GameUI::m_PlacementLineColor); }
    static engine::Color PlacementLineErrorColor() { return ColorOf(&GameUI::m_PlacementLineErrorColor); }
    static engine::Color JointColor() { return ColorOf(&GameUI::m_JointColor); }
    static engine::Color JointGreyScaleColor() { return ColorOf(&GameUI::m_JointGreyScaleColor); }
    static engine::Color JointOutlineColor() { return ColorOf(&GameUI::m_JointOutlineColor); }
    static engine::Color StaticJointOutlineColor() { return ColorOf(&GameUI::m_StaticJointOutlineColor); }
    static engine::Color JointHightlightColor() { return ColorOf(&GameUI::m_JointHightlightColor); }
    static engine::Color StaticJointHightlightColor() {
        return ColorOf(&GameUI::m_StaticJointHightlightColor);
    }
    static engine::Color SplitJointHighlightColor() { return ColorOf(&GameUI::m_SplitJointHighlightColor); }
    static engine::Color JointOutlineHightlightColor() {
        return ColorOf(&GameUI::m_JointOutlineHightlightColor);
    }
    static engine::Color StaticJointOutlineHighlightColor() {
        return ColorOf(&GameUI::m_StaticJointOutlineHighlightColor);
    }
    static engine::Color SplitJointColor() { return ColorOf(&GameUI::m_SplitJointColor); }
    static engine::Color StaticJointColor() { return ColorOf(&GameUI::m_StaticJointColor); }
    static engine::Color DynamicAnchorColor() { return ColorOf(&GameUI::m_DynamicAnchorColor); }
    // Reads m_EdgeHighlightColor. There is no field with the getter's own name, so a change to
    // that field shows here.
    static engine::Color EdgeJointSelectorHoverColor() { return ColorOf(&GameUI::m_EdgeHighlightColor); }
    static PointerMode GetPointerMode() { return m_PointerMode; }
    static void SetPointerMode(PointerMode mode);
    static bool IsPointerOverGameObject();
    // Needs the instance, unlike the color getters, which have a fallback.
    static float RoundToNearestGridSquare(float value);
    // Snaps x and y only; z passes through.
    static engine::Vector3 SnapPosToGrid(engine::Vector3 worldPos);
    static bool SaveLoadPanelIsActive() { return false; }
    static void ForceToolTipToTopCenter(ToolTip& toolTip);

    // Shows the text in the game's letters, or in the twin's where those lack one of its characters. Without
    // a twin the first label shows everything.
    static void SetAndEnableText(engine::Label& gameFontText, engine::Label* systemFontText,
                                 const std::string& rawText);

    void Created() override;

  private:
    // Takes a pointer to a member, so the test for a missing instance stands here once instead of
    // in each getter. It returns a copy: code that keeps the color doesn't notice when the field
    // changes later.
    static engine::Color ColorOf(engine::Color GameUI::*color) {
        return m_Instance ? m_Instance.Get()->*color : engine::Color::White();
    }
};
