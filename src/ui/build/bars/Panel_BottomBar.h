#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace engine {
class Button;
class Element;
class Image;
}  // namespace engine
class ToolTipTextMobile;
enum class GameToolModeType;

// The bar at the bottom of the screen while the player builds. Its buttons choose the tools; the materials
// between them belong to Panel_Materials.
class Panel_BottomBar : public engine::Component {
    FIELDS(Panel_BottomBar)
    // PointOfView keeps the level's banks above this element.
    engine::Ref<engine::Element> m_BottomBarBackground;
    engine::Ref<engine::Button> m_HydraulicController, m_MoveButton, m_SelectButton, m_EraseButton,
        m_TraceButton;
    engine::Ref<engine::Image> m_HydraulicControllerIcon, m_SelectIcon, m_MoveIcon, m_EraseIcon, m_TraceIcon;
    engine::Ref<ToolTipTextMobile> m_SelectTooltipTextMobile, m_MoveTooltipTextMobile,
        m_EraseTooltipTextMobile, m_TraceTooltipTextMobile;

    void Created() override;
    void Enabled() override;

    void UpdateGameToolModeIcons(GameToolModeType mode);
    void SetGameToolIconsInteractive(bool interactable);
    void SetHydraulicsControllerIconColor(engine::Color color);
    static void SetButtonActive(engine::Button& button, bool isActive);
    void DisableAllMobileToolTips();
    static float TopOfTrays();  // in pixels; the trays of tools open above the bar and are equally high

    void OnHydraulicsController();
    void OnSelect();
    void OnMove();
    void OnErase();
    void OnTraceTool();
};
