#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "foundation/GameStateManager.h"
#include "game/build/GameStateBuild.h"
#include "input/GameInput.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/tooltips/HoverToolTip.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/online/gallery/Panel_Gallery.h"
#include "ui/online/gallery/Panel_GalleryVideo.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"
#include "view/ScreenMessage.h"

// The part of GameUI for messages and tooltips.

void GameUI::ShowMessage(ScreenMessageLocation location, const std::string& message, float durationSeconds) {
    ScreenMessage::Show(location, message, durationSeconds);
}

void GameUI::ClearMessages() {
    ScreenMessage::ClearAll();
}

void GameUI::ToolTipEnable(const std::string& text) {
    ToolTip& toolTip = *m_Instance->m_ToolTip;
    toolTip.Enable();
    toolTip.ResetNoInputTimer();  // otherwise the tooltip would blink while the mouse rests
    toolTip.Set(text);
    toolTip.SetScreenPosClamped(GameInput::GetMousePosition(), 0.0f, 0.0f);
}

// Nothing calls this at present.
void GameUI::ToolTipEnableTopCenter(const std::string& text) {
    ToolTip& toolTip = *m_Instance->m_ToolTip;
    toolTip.Enable();
    toolTip.Set(text);
    ForceToolTipToTopCenter(toolTip);
}

// Moves the tooltip so that the middle of its upper edge is where that of the top center message is, whatever
// their pivots are.
void GameUI::ForceToolTipToTopCenter(ToolTip& toolTip) {
    ClearMessages();
    const auto corners = m_Instance->m_TopBar->m_MessageTopCenter->Object().Get<engine::Element>()->Corners();
    const engine::Vector2 size = toolTip.m_RectTransform->Size();
    const engine::Vector2 pivot = toolTip.m_RectTransform->Pivot();
    toolTip.SetScreenPos((corners[1] + corners[2]) / 2.0f, (pivot.x - 0.5f) * size.x,
                         (pivot.y - 1.0f) * size.y);
}

void GameUI::ToolTipDisable() {
    m_Instance->m_ToolTip->Disable();
}

// A tooltip has to be enabled again in every frame. When none was, the tooltip disappears in the next frame.
void GameUI::UpdateToolTip() {
    if (m_DisableTooltip) ToolTipDisable();
    HoverToolTip::Update();
    m_VehicleWithActiveTooltip = MaybeShowVehicleToolTip();
    const bool showsFirstBreak = GameStateBuild::MaybeShowFirstBreakToolTip();
    const bool showsName = MaybeShowNameToolTip();
    m_DisableTooltip = !m_VehicleWithActiveTooltip && !showsFirstBreak && !showsName;
}

Vehicle* GameUI::MaybeShowVehicleToolTip() {
    if (!GameInput::GetMouseButton(0) || GameStateManager::GetState() != GameState::BUILD) return nullptr;
    if (SaveLoadPanelIsActive() || LevelEndPanelIsActive()) return nullptr;
    if (BridgeJointPlacement::m_SelectedJoint) return nullptr;
    for (Vehicle* vehicle : Vehicles::m_Vehicles) {
        if (!GameStateBuild::VehicleHasHoverFocus(*vehicle)) continue;
        if (IsPointerOverGameObject()) return nullptr;
        ToolTipEnable(vehicle->GetTooltipText());
        return vehicle;
    }
    return nullptr;
}

// Shows the tooltips of names in the gallery and the workshop that can be clicked.
bool GameUI::MaybeShowNameToolTip() const {
    const Panel_GalleryVideo& video = *m_Gallery->m_GalleryVideo;
    const Panel_WorkshopItem& item = *m_Workshop->m_WorkshopItemPanel;
    const bool isOverAuthor = video.IsActiveAndEnabled() && video.IsPointerOverCreatedByName();
    const bool isOverLevel = video.IsActiveAndEnabled() && video.IsPointerOverLevelName();
    const bool isOverOwner = item.IsActiveAndEnabled() && item.IsPointerOverCreatedByName();
    if (isOverAuthor) ToolTipEnable(video.GetCreatedByToolTipText());
    if (isOverLevel) ToolTipEnable(video.GetLevelNameToolTipText());
    if (isOverOwner) ToolTipEnable(item.GetCreatedByToolTipText());
    return isOverAuthor || isOverLevel || isOverOwner;
}
