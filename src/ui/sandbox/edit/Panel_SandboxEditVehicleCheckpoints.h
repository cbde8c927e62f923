#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class Checkpoint;
class ScrollWatch;
class Vehicle;

// The level editor's panel with the list of the selected vehicle's checkpoints. Also adds new ones.
class Panel_SandboxEditVehicleCheckpoints : public SandboxEditPanelOf<Vehicle> {
    FIELDS(Panel_SandboxEditVehicleCheckpoints)
    engine::Ref<engine::Toggle> m_OrderedCheckpointsToggle;
    engine::Ref<engine::Button> m_ButtonAdd, m_ButtonBack;
    engine::Ref<engine::SceneObject> m_CheckpointsParent;
    engine::Ref<ScrollWatch> m_Body;

    static Checkpoint* CreateCheckpointForVehicle(Vehicle& vehicle);  // null if a bank is missing
    void ExitVehicleCheckpointsEditMode() const;
    bool IsDraggingScrollbar() const;
    bool HasScrollFocus() const;

    void Created() override;
    void Update() override;

  private:
    void Refresh(Vehicle& vehicle) override;
    void CreateCheckpointPanel(Checkpoint& checkpoint) const;
};
