#pragma once

#include "engine/math/Vector2.h"
#include "sim/hydraulics/PhaseChoice.h"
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

// Where the player says which pistons and split joints a phase moves: he picks the phase among the level's
// stages, and then clicks them in the bridge.
class Panel_HydraulicsController : public Window, public PhaseChoice {
    FIELDS(Panel_HydraulicsController)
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
    // Each puts what it finds into the selected phase, or takes it out.
    bool SelectPiston(engine::Vector2 screenPos);
    BridgeJoint* SelectSplitJoint(engine::Vector2 screenPos);  // also names a joint that isn't split
    void ProcessThreeWayJointClick(BridgeJoint& clickedJoint, engine::Vector2 screenPos);

    bool PointerIsOverPanel() const;
    EventUnit* RaycastToGetIconUnderMouse() const;  // anywhere in the interface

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

    StagesDrag m_Drag;  // or a phase outside the window could never be chosen
    bool m_UpdateOffIconsNextFrame = false;
};
