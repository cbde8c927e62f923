#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"
#include "ui/sandbox/shapes/HandleDrag.h"

namespace engine {
class DropDown;
}
class Ramp;
class SplineControlPoint;

// Edits the curve of a ramp, shown instead of the ramp's edit panel. The player drags the points of the curve
// in the level.
class Panel_SandboxEditRampSpline : public SandboxEditPanelOf<Ramp> {
    FIELDS(Panel_SandboxEditRampSpline)
    engine::Ref<SandboxInputField> m_InputFieldNumSegments;
    engine::Ref<engine::DropDown> m_Dropdown;
    engine::Ref<engine::Button> m_ButtonAddPoint, m_ButtonDeletePoint, m_ButtonBack;
    engine::Ref<SplineControlPoint> m_SelectedSplineControlPoint;

    void ExitSplineEditMode();
    bool IsMovingControlPoint() const { return m_Drag.IsActive(); }
    void ProcessDelete();  // the delete key deletes the selected point, not the ramp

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
    // While the drop-down list is being set by code, so its change event is ignored.
    bool m_IsRefreshing = false;
};
