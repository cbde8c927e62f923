#pragma once

#include "engine/math/Vector2.h"
#include "sim/hydraulics/HydraulicsControllerWindow.h"
#include "ui/Window.h"
#include "ui/build/stages/StagesDrag.h"

namespace engine {
class Button;
class Image;
class Toggle;
}  // namespace engine
class BridgeJoint;
class EventUnit;
class HydraulicsPhase;
class Panel_Stages;
class PointerEvents;

// The window in which the player sets which pistons and split joints a hydraulics phase moves. He chooses the
// phase among the level's stages, and then clicks pistons and joints in the bridge.
class Panel_HydraulicsController : public Window, public HydraulicsControllerWindow {
    FIELDS(Panel_HydraulicsController)
    // Pistons are this much thicker for clicks than they look.
    static constexpr float ENLARGE_PISTON_COLLIDER_FACTOR = 2.2f;

    engine::Ref<engine::Toggle> m_ThreeWayJointsToggle;
    engine::Ref<PointerEvents> m_ThreeWayJointsTogglePointerEvents;
    engine::Ref<engine::Button> m_AddAll, m_RemoveAll, m_OK;
    engine::Ref<engine::Image> m_Background, m_BackgroundBottom;
    engine::Ref<Panel_Stages> m_Stages;

    void Created() override;
    void Opened() override;
    void Update() override;
    void Closed() override;

    void SelectPhase(EventUnit* unit);
    void SelectFirstPhase();
    // SelectPiston and SelectSplitJoint add what is under the pointer to the selected phase, or remove it.
    // SelectPiston returns whether there was a piston, SelectSplitJoint the joint under the pointer, even one
    // that isn't split.
    bool SelectPiston(engine::Vector2 screenPos);
    BridgeJoint* SelectSplitJoint(engine::Vector2 screenPos);
    void ProcessThreeWayJointClick(BridgeJoint& clickedJoint, engine::Vector2 screenPos);

    bool PointerIsOverPanel() const;
    EventUnit* RaycastToGetIconUnderMouse() const;  // null if there is none

    void OnAddAll();
    void OnRemoveAll();
    void OnThreeWayJointsToggle();
    void Close();

  private:
    void FitStagesCanvas();
    void SetStageOffIcon(const HydraulicsPhase& phase, bool isOff);
    void SetStageOffIconForAllPhases();
    void SetBackgroundBlocking(bool blocks);
    void UpdateBackgroundBlocking();
    void ProcessInput();

    StagesDrag m_Drag;  // lets the player scroll to phases outside the window
    bool m_UpdateOffIconsNextFrame = false;
};
