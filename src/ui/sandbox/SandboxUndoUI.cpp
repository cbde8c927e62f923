/*
 * Makes an undo or redo step in the level editor so that the player sees its effect. Before the
 * step, the neighbouring state is compared with the current one, and if a value changes that only
 * an object's panel shows, that object is selected and its panel opened. After the step, a hint
 * names a closed panel with changed budget or options, and the first changed row of the open panel
 * is scrolled into view. Comparing rows only works while the selection stays the same, so a
 * changed selection just switches the submenu.
 */
#include "ui/sandbox/SandboxUndoUI.h"

#include <algorithm>
#include <iterator>
#include <tuple>

#include "engine/ui/Label.h"
#include "engine/ui/controls/ScrollView.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Localize.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxInput.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "records/level/SandboxLayoutData.h"
#include "ui/GameUI.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehiclePhysics.h"
#include "view/ScreenMessage.h"

namespace {

// The budget and the options of the level can't be seen in the level itself. If a step has changed them, this
// names the button that shows them, unless their panel is open.
void ShowHiddenChangeHint(const SandboxLayoutData& before, const SandboxLayoutData& now) {
    const GameUI& ui = *GameUI::m_Instance;
    // The theme is stored beside m_Settings but chosen in the same panel, so it counts as one of
    // the options.
    const bool hasOtherOptions =
        before.m_Settings != now.m_Settings || before.m_ThemeStubKey != now.m_ThemeStubKey;
    const struct {
        const char* button;
        bool isHidden;
    } panels[] = {{"UI_SANDBOX_TAB_BUDGET",
                   before.m_Budget != now.m_Budget && !ui.m_SandboxResources->IsActiveAndEnabled()},
                  {"UI_SANDBOX_TAB_LEVEL", hasOtherOptions && !ui.m_SandboxSettings->IsActiveAndEnabled()}};
    for (const auto& [button, isHidden] : panels)
        if (isHidden) ScreenMessage::ShowEditorHint("UI_CHANGE_IS_UNDER", Localize::Get(button));
}

// Values that can only be seen in an object's panel, not in the level.
constexpr auto EngineOf = [](const VehicleProxy& vehicle) {
    // Tuples let FindChanged compare several values with one !=. A value that is missing here can
    // change in a step without its panel being opened.
    return std::tuple(vehicle.m_TargetSpeed, vehicle.m_Mass, vehicle.m_BrakingForceMultiplier,
                      vehicle.m_Acceleration, vehicle.m_DesiredAcceleration, vehicle.m_ShocksMultiplier,
                      vehicle.m_IdleOnDownhill);
};
constexpr auto PhysicsOf = [](const CustomShapeProxy& shape) {
    return std::tuple(shape.m_Mass, shape.m_Bounciness, shape.m_PinMotorStrength, shape.m_PinTargetVelocity,
                      shape.m_CollidesWithRoad, shape.m_CollidesWithNodes, shape.m_CollidesWithSplitNodes);
};
constexpr auto SpeedAndDelayOf = [](const ZedAxisVehicleProxy& vehicle) {
    return std::tuple(vehicle.m_TimeDelaySeconds, vehicle.m_Speed);
};
constexpr auto StopOf = [](const CheckpointProxy& checkpoint) {
    return std::tuple(checkpoint.m_StopVehicle, checkpoint.m_ReverseVehicleOnRestart);
};
constexpr auto DepthOf = [](const RockProxy& rock) { return rock.m_Scale.z; };
// Generic, because vehicles and both kinds of phases have a delay under the same name.
constexpr auto DelayOf = [](const auto& record) { return record.m_TimeDelaySeconds; };
constexpr auto LockOf = [](const auto& record) { return record.m_LockPosition; };

// Returns an object for which `valuesOf` differs between the two lists, or null.
template <class Record, class ValuesOf>
SandboxItem* FindChanged(const std::vector<Record>& before, const std::vector<Record>& after,
                         ValuesOf valuesOf) {
    // Records are matched by their guid, not by their place in the list. One that the step creates
    // has no old record and is skipped; one that it deletes isn't in `after` at all. The step is
    // still to come, so the object is looked up in the level as it is now.
    for (const Record& record : after) {
        const auto old = std::ranges::find(before, record.m_UndoGuid, &Record::m_UndoGuid);
        if (old != before.end() && valuesOf(*old) != valuesOf(record))
            return SandboxItems::FindByGuid(record.m_UndoGuid);
    }
    return nullptr;
}

// If the step is going to change what only an object's panel shows, selects the object and opens that panel.
void OpenPanelOfChange(bool isUndo) {
    const bool isEditingHandles = SandboxInput::EditingCustomShape() || SandboxInput::EditingRampSpline();
    // Besides sparing needless work, CanUndo or CanRedo must hold here because the neighbour of
    // the current state is dereferenced below.
    if (isEditingHandles || !(isUndo ? SandboxUndo::CanUndo() : SandboxUndo::CanRedo())) return;
    const auto current = std::ranges::find(SandboxUndo::m_States, SandboxUndo::m_CurrentState);
    const SandboxLayoutData& before = *(*current)->m_State;
    const SandboxLayoutData& after = *(isUndo ? *std::prev(current) : *std::next(current))->m_State;
    // Takes pointers to members, so that one call names a list once and reads it from both states.
    const auto changed = [&](auto records, auto valuesOf) {
        return FindChanged(before.*records, after.*records, valuesOf);
    };
    using Level = SandboxLayoutData;
    // Kept apart because these values have a panel of their own. As the first entry of the list
    // below, it is also the object that gets selected whenever it isn't null.
    SandboxItem* const changedEngine = changed(&Level::m_Vehicles, EngineOf);
    SandboxItem* const items[] = {changedEngine,
                                  changed(&Level::m_Vehicles, DelayOf),
                                  changed(&Level::m_CustomShapes, PhysicsOf),
                                  changed(&Level::m_ZedAxisVehicles, SpeedAndDelayOf),
                                  changed(&Level::m_Checkpoints, StopOf),
                                  changed(&Level::m_Rocks, DepthOf),
                                  changed(&Level::m_HydraulicsPhases, DelayOf),
                                  changed(&Level::m_VehicleRestartPhases, DelayOf),
                                  changed(&Level::m_TerrainStretches, LockOf),
                                  changed(&Level::m_WaterBlocks, LockOf)};
    // One object is shown even if several changed, and the order of the list decides: a vehicle's
    // new mass comes before a rock's new depth.
    const auto item = std::ranges::find_if(items, [](const SandboxItem* one) { return one != nullptr; });
    if (item == std::end(items)) return;
    Panel_SandboxMenu& menu = *GameUI::m_Instance->m_SandboxMenu;
    SandboxSelectionSet::ForceSelection(*item);
    menu.Object().SetActive(true);  // it is hidden while nothing is selected
    menu.ActivateSandboxSubMenu(changedEngine ? &GameUI::m_Instance->m_SandboxEditVehiclePhysics->Object()
                                              : menu.GetEditMenuForSelection());
    SandboxUndo::RefreshEditInfoForSelectedItem();  // it may still show another object of the kind
}

// The rows of the open panel, and what each of them shows.
std::vector<std::pair<const engine::SceneObject*, std::string>> ShownRows() {
    std::vector<std::pair<const engine::SceneObject*, std::string>> rows;
    for (const auto* view : GameUI::m_Instance->m_SandboxMenu->Object().GetAllBelow<engine::ScrollView>())
        for (const engine::SceneObject* row : view->Content()->Object().Children()) {
            // Joins the texts of all labels and then a sign for each toggle. A row with the labels
            // "Mass" and "5" and a toggle that is on gives "Mass5+", so any change of these makes
            // the row differ.
            std::string& shown = rows.emplace_back(row, "").second;
            row->VisitBelow<engine::Label>([&](const engine::Label& label) { shown += label.Text(); });
            row->VisitBelow<engine::Toggle>(
                [&](const engine::Toggle& toggle) { shown += toggle.IsOn() ? '+' : '-'; });
        }
    return rows;
}

}  // namespace

void SandboxUndoUI::UndoOrRedo(bool isUndo) {
    Panel_SandboxMenu& menu = *GameUI::m_Instance->m_SandboxMenu;
    SandboxUndo::FinishEdit();
    OpenPanelOfChange(isUndo);
    // Read after OpenPanelOfChange, which may select another object. Otherwise that selection
    // would look like an effect of the step.
    const auto selected = SandboxSelectionSet::m_Items;
    const auto level = SandboxUndo::m_CurrentState->m_State;
    // The panel must already be open here, so that its rows are noted with their old values.
    const auto rows = ShownRows();
    isUndo ? SandboxUndo::PrevSnapShot() : SandboxUndo::NextSnapShot();
    ShowHiddenChangeHint(*level, *SandboxUndo::m_CurrentState->m_State);
    if (SandboxSelectionSet::m_Items != selected) return menu.MaybeActivateEditSubmenu();
    const auto now = ShownRows();
    // Finds the first place where the lists differ, in row or in text, and takes the row from the
    // new list. If rows were only removed from the end, there is nothing to scroll to.
    const auto changed = std::ranges::mismatch(rows, now).in2;
    if (changed == now.end()) return;
    const engine::SceneObject& row = *changed->first;
    // ShownRows takes its rows from the content of scroll views, so there is one to be found
    // above.
    row.GetInParents<engine::ScrollView>()->ScrollTo(*row.Get<engine::Element>());
}
