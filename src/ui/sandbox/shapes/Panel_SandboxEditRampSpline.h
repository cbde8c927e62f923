#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"
#include "ui/sandbox/shapes/HandleDrag.h"

namespace engine {
class DropDown;
}
class Ramp;
class SplineControlPoint;

// Replaces Panel_SandboxEditRamp while the player drags the control points of the ramp in the level.
class Panel_SandboxEditRampSpline : public SandboxEditPanelOf<Ramp> {
    FIELDS(Panel_SandboxEditRampSpline)
    engine::Ref<SandboxInputField> m_InputFieldNumSegments;
    engine::Ref<engine::DropDown> m_Dropdown;
    engine::Ref<engine::Button> m_ButtonAddPoint, m_ButtonDeletePoint, m_ButtonBack;
    engine::Ref<SplineControlPoint> m_SelectedSplineControlPoint;

    void ExitSplineEditMode();
    bool IsMovingControlPoint() const { return m_Drag.IsActive(); }
    void ProcessDelete();  // deletes the selected point, also for the Delete key

    void Created() override;
    void Update() override;
    void Disabled() override;

  private:
    void Refresh(Ramp& ramp) override;
    void PopulateSplineTypeDropdown();
    void OnCurveChanged(Ramp& ramp) const;  // its length decides the number of segments
    void OnSplineTypeChanged(int index) const;
    void ProcessPointer(Ramp& ramp);
    void SelectControlPoint(SplineControlPoint* point);
    void MoveControlPointWithMouse(Ramp& ramp, size_t index) const;
    void FinalizeDrag();
    void OnDuplicatePoint(Ramp& ramp);

    HandleDrag m_Drag;
    SelectedHandleTracker m_SelectionTracker;
    bool m_IsRefreshing = false;  // true while Refresh sets m_Dropdown, whose event is ignored then
};
