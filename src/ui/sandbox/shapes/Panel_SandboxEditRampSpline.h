#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"
#include "ui/sandbox/shapes/HandleDrag.h"

namespace engine {
class DropDown;
}
class Ramp;
class SplineControlPoint;

// Takes the place of a ramp's panel while the points of its curve are dragged in the level.
class Panel_SandboxEditRampSpline : public SandboxEditPanelOf<Ramp> {
    FIELDS(Panel_SandboxEditRampSpline)
    engine::Ref<SandboxInputField> m_InputFieldNumSegments;
    engine::Ref<engine::DropDown> m_Dropdown;
    engine::Ref<engine::Button> m_ButtonAddPoint, m_ButtonDeletePoint, m_ButtonBack;
    engine::Ref<SplineControlPoint> m_SelectedSplineControlPoint;

    void ExitSplineEditMode();
    bool IsMovingControlPoint() const { return m_Drag.IsActive(); }
    void ProcessDelete();  // the key takes a point here, not the ramp

    void Created() override;
    void Update() override;
    void Disabled() override;

  private:
    void Refresh(Ramp& ramp) override;
    void PopulateSplineTypeDropdown();
    void OnSplineTypeChanged(int index) const;
    void ProcessPointer(Ramp& ramp);
    void SelectControlPoint(SplineControlPoint* point);
    void MoveControlPointWithMouse(Ramp& ramp, size_t index) const;
    void EndDrag();
    void OnDuplicatePoint(Ramp& ramp);

    HandleDrag m_Drag;
    bool m_IsRefreshing = false;  // what the drop-down reports now is no choice of the player
};
