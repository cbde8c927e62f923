/*
 * Lets the player reshape a ramp by selecting, dragging, adding and deleting the control points of
 * its curve. Update finds the selected point again, hands the pointer to ProcessPointer and
 * enables the two point buttons only while that point belongs to the ramp. Edits of the points or
 * the spline type go through OnCurveChanged, which brings the ramp up to date, and are then
 * recorded for undo. A drag is recorded once, by FinalizeDrag, and not for each movement.
 */
#include "ui/sandbox/shapes/Panel_SandboxEditRampSpline.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/picking/Collider.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/DropDown.h"
#include "foundation/Localize.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/UtilsLayers.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "level/editor/SandboxUndo.h"
#include "level/ramps/Ramp.h"
#include "level/ramps/Spline.h"
#include "level/ramps/SplineControlPoint.h"
#include "ui/GameUI.h"
#include "ui/sandbox/fields/SandboxInputField.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRamp.h"
#include "view/UtilsPicking.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_SandboxEditRampSpline, SandboxEditPanel, m_InputFieldNumSegments, m_Dropdown,
                  m_ButtonAddPoint, m_ButtonDeletePoint, m_ButtonBack)

namespace {

// The least horizontal gap that a drag leaves between neighbouring points.
constexpr float MinPointSpacing = 0.1f;
// ProcessDelete refuses to go below this, so the curve keeps its two ends.
constexpr size_t MinRampPoints = 2;

// Gives nothing for a null point or one that has left the ramp, so callers can use the index
// without a further check.
std::optional<size_t> FindPointIndex(const Ramp& ramp, const SplineControlPoint* point) {
    const auto& points = ramp.m_ControlPoints;
    const auto found = std::find(points.begin(), points.end(), point);
    if (!point || found == points.end()) return std::nullopt;
    return static_cast<size_t>(found - points.begin());
}

}  // namespace

void Panel_SandboxEditRampSpline::Created() {
    m_Dropdown->m_OnChange.Add(this, [this](int index) { OnSplineTypeChanged(index); });
    OnButton(*m_ButtonAddPoint, "ui_build_select", [this](Ramp& ramp) { OnDuplicatePoint(ramp); });
    OnClick(*m_ButtonDeletePoint, nullptr, [this] { ProcessDelete(); });
    OnClick(*m_ButtonBack, nullptr, [this] { ExitSplineEditMode(); });
}

void Panel_SandboxEditRampSpline::Disabled() {
    // Comes first, so that a drag still active gets its undo step before the selection is dropped
    // and the points are hidden.
    FinalizeDrag();
    m_SelectionTracker = {};
    if (m_LastRefreshed) m_LastRefreshed->DeActivateControlPoints();
    SandboxEditPanelOf::Disabled();
}

void Panel_SandboxEditRampSpline::ExitSplineEditMode() {
    SwitchToPanel(*GameUI::m_Instance->m_SandboxEditRamp);
}

void Panel_SandboxEditRampSpline::Update() {
    if (AnotherIsSelected()) return ExitSplineEditMode();
    if (Ramp* ramp = Selected()) {
        // The tracker can return another object than the stored one, and the selection then moves
        // to it. A null result leaves the stored selection as it is.
        SplineControlPoint* point =
            m_SelectionTracker.FindSelected(ramp->m_ControlPoints, m_SelectedSplineControlPoint.Get());
        if (point && point != m_SelectedSplineControlPoint) SelectControlPoint(point);
        ProcessPointer(*ramp);
        m_ButtonAddPoint->m_IsInteractable = m_ButtonDeletePoint->m_IsInteractable =
            FindPointIndex(*ramp, m_SelectedSplineControlPoint).has_value();
    }
    if (GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) return;
    if (!engine::Input::WentDown(engine::KeyCode::Escape)) return;
    // Has to precede the exit, because FinalizeDrag, called from Disabled, takes a snapshot for a
    // drag that is still active.
    m_Drag.Cancel();
    ExitSplineEditMode();
}

// The options have the order of Spline::m_SplineTypeDict.
void Panel_SandboxEditRampSpline::PopulateSplineTypeDropdown() {
    m_Dropdown->SetOptions({Localize::Get("UI_SANDBOX_BSPLINE"), Localize::Get("UI_SANDBOX_HERMITE"),
                            Localize::Get("UI_SANDBOX_LINEAR")});
}

void Panel_SandboxEditRampSpline::Refresh(Ramp& ramp) {
    ramp.ActivateControlPoints();
    RefreshFields(ramp, {m_InputFieldNumSegments});
    PopulateSplineTypeDropdown();
    int selected = -1;  // a level's file may have a type that isn't in the list
    // Searches the dictionary backwards, from type to index. If no entry matches, the index stays
    // -1.
    for (const auto& [index, type] : Spline::m_SplineTypeDict)
        if (type == ramp.m_SplineType) selected = index;
    // Without the flag, filling the dropdown would count as a choice by the player: it would
    // rebuild the curve, play a sound and take a snapshot. For an unknown type it would even look
    // up index -1.
    m_IsRefreshing = true;
    m_Dropdown->SetValue(selected);
    m_IsRefreshing = false;
}

// Call this after any change to the points or the type. It takes no snapshot, because a drag calls
// it for every movement; the callers decide when an undo step is complete.
void Panel_SandboxEditRampSpline::OnCurveChanged(Ramp& ramp) const {
    ramp.SetSplineType(ramp.m_SplineType);
    ramp.SyncControlPoints();
    ramp.RecalulateNumSegments();
    ramp.RefreshMesh();
    // Comes after the recalculation, so that the field shows the new count.
    RefreshFields(ramp, {m_InputFieldNumSegments});
}

void Panel_SandboxEditRampSpline::OnSplineTypeChanged(int index) const {
    Ramp* ramp = Selected();
    if (!ramp || m_IsRefreshing) return;
    ramp->m_SplineType = Spline::m_SplineTypeDict.at(index);
    OnCurveChanged(*ramp);
    SandboxUndo::SnapShotIfChanged();
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_SandboxEditRampSpline::ProcessPointer(Ramp& ramp) {
    if (HandleDrag::HasPressBegun()) {
        // The mask limits the hit to control points, so other objects in front don't block the
        // click. A miss gives null, which clears the selection.
        const engine::Collider* hit =
            Utils::GetClosestRaycastHit(GameInput::GetMousePosition(), Utils::SPLINE_CONTROL_POINT_MASK);
        SelectControlPoint(hit ? hit->Object().GetInParents<SplineControlPoint>() : nullptr);
        if (!m_SelectedSplineControlPoint) {
            // Forgets the old point, so that the tracker doesn't bring it back in the next Update.
            m_SelectionTracker = {};
        } else {
            InterfaceAudio::Play("ui_build_select");
            m_Drag.Start(m_SelectedSplineControlPoint->GetTransform().Position());
        }
    }
    if (!m_Drag.IsActive()) return;
    const std::optional<size_t> index = FindPointIndex(ramp, m_SelectedSplineControlPoint);
    if (!index) return m_Drag.Stop();  // undo has removed the point
    // A click without movement only selects. Otherwise, clicking an end point could already shift
    // it to the grid.
    if (m_Drag.PointerHasMoved()) MoveControlPointWithMouse(ramp, *index);
    if (HandleDrag::HasPressEnded()) FinalizeDrag();
}

// Null is allowed and just clears the selection. The old point is deselected first, so that only
// one appears selected.
void Panel_SandboxEditRampSpline::SelectControlPoint(SplineControlPoint* point) {
    if (m_SelectedSplineControlPoint) m_SelectedSplineControlPoint->DeSelect();
    m_SelectedSplineControlPoint = point;
    if (point) point->Select();
}

// The points keep their order from left to right. The ends snap to the grid, where other objects are.
void Panel_SandboxEditRampSpline::MoveControlPointWithMouse(Ramp& ramp, size_t index) const {
    constexpr float Far = std::numeric_limits<float>::max();
    const auto& points = ramp.m_ControlPoints;
    const auto xOf = [&](size_t i) { return points[i]->GetTransform().Position().x; };
    const bool isFirst = index == 0, isLast = index + 1 == points.size();
    engine::Vector3 target = isFirst || isLast ? GameUI::SnapPosToGrid(m_Drag.Target()) : m_Drag.Target();
    // With neighbours at x = 2 and x = 5, a point stays between 2.1 and 4.9. The first point has
    // no limit on the left and the last none on the right. Clamping follows the snapping, so an
    // end pushed against its neighbour can lie off the grid.
    target.x = engine::Clamp(target.x, isFirst ? -Far : xOf(index - 1) + MinPointSpacing,
                             isLast ? Far : xOf(index + 1) - MinPointSpacing);
    points[index]->GetTransform().SetPosition(target);
    OnCurveChanged(ramp);
}

void Panel_SandboxEditRampSpline::FinalizeDrag() {
    // The ramp can be gone by the time the drag ends; then there is nothing to record, but the
    // drag still has to stop.
    if (m_Drag.IsActive() && m_LastRefreshed && !m_LastRefreshed->Object().IsDestroyed())
        SandboxUndo::SnapShotIfChanged();
    m_Drag.Stop();
}

void Panel_SandboxEditRampSpline::OnDuplicatePoint(Ramp& ramp) {
    const std::optional<size_t> index = FindPointIndex(ramp, m_SelectedSplineControlPoint);
    if (!index) return;
    const engine::Vector3 position =
        m_SelectedSplineControlPoint->GetTransform().Position() + engine::Vector3(1.0f, 0.0f);
    auto* point =
        engine::SceneObject::CopyAt(*Prefabs::Instance().m_SplineControlPoint, position, {}, &ramp.Object())
            .Get<SplineControlPoint>();
    // Inserts directly behind the selected point. With index 1 of three points, the new one gets
    // index 2 and the old third point moves to 3; behind the last point this appends.
    ramp.m_ControlPoints.emplace(ramp.m_ControlPoints.begin() + static_cast<ptrdiff_t>(*index) + 1, point);
    OnCurveChanged(ramp);
    // Selecting the new point lets repeated clicks extend the curve from there.
    SelectControlPoint(point);
    SandboxUndo::SnapShotIfChanged();
}

void Panel_SandboxEditRampSpline::ProcessDelete() {
    InterfaceAudio::Play("ui_build_delete");
    Ramp* ramp = Selected();
    if (!ramp || ramp->m_ControlPoints.size() <= MinRampPoints) return;
    SplineControlPoint* point = m_SelectedSplineControlPoint;
    // Nothing is erased if no point is selected or the point isn't in this ramp. Returning here
    // also keeps the null pointer from being used below.
    if (std::erase(ramp->m_ControlPoints, point) == 0) return;
    point->Object().Destroy();
    // The point is already out of the list, so OnCurveChanged won't meet it. The selection must
    // let go of it too.
    m_SelectedSplineControlPoint = nullptr;
    m_SelectionTracker.OnDelete();
    OnCurveChanged(*ramp);
    SandboxUndo::SnapShotIfChanged();
}
