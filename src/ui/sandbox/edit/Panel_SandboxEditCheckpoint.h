#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class Checkpoint;

// The level editor's panel for the selected checkpoint. Its toggles create and delete the timeline that the
// checkpoint starts, and the VehicleRestartPhase at which a stopped vehicle drives on.
class Panel_SandboxEditCheckpoint : public SandboxEditPanelOf<Checkpoint> {
    FIELDS(Panel_SandboxEditCheckpoint)
    engine::Ref<engine::Toggle> m_TriggerTimelineToggle, m_StopToggle, m_ReverseOnRestartToggle;
    engine::Ref<engine::Button> m_CarButton, m_DeleteButton;
    bool m_SelectVehicleOnDelete = false;  // set if CheckpointPanel has opened this panel

    static void CreateRestartVehiclePhase(Checkpoint& checkpoint);
    static void DeleteRestartVehiclePhase(const Checkpoint& checkpoint);

    void Created() override;
    void Disabled() override;

  private:
    void Refresh(Checkpoint& checkpoint) override;
    static void OnTriggerTimelineToggle(Checkpoint& checkpoint, bool isOn);
    static void OnStopToggle(Checkpoint& checkpoint, bool isOn);
    static void OnReverseOnRestartToggle(Checkpoint& checkpoint, bool isOn);
    static void OnCar(const Checkpoint& checkpoint);
    void Delete(Checkpoint& checkpoint);
};
