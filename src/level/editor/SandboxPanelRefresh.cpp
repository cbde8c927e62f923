/*
 * Brings open editor panels up to date when objects change without the panel's own input. Both
 * item functions let VisitEditPanel pick the panel that fits the item's type; it hands panel and
 * object to a generic lambda. During a drag just the position is refreshed, while undo and redo
 * refresh all properties.
 */
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/VisitEditPanel.h"

// Functions of SandboxSelectionSet and SandboxUndo that update open panels after a drag, undo or redo.

namespace {

// With no objects in the pack, this calls RefreshProperties without arguments, as
// RefreshSandboxPanels does.
template <class Panel, class... Object>
void RefreshIfOpen(Panel& panel, Object&... object) {
    if (panel.IsActiveAndEnabled()) panel.RefreshProperties(object...);
}

}  // namespace

void SandboxSelectionSet::UpdateSandboxPositionUI(const SandboxItem& item) {
    // The test relies on the order of the enumerators: types from TERRAIN to PILLAR, both
    // included, pass.
    if (item.m_Type < SandboxItemType::TERRAIN || item.m_Type > SandboxItemType::PILLAR)
        return engine::LogWarning("UpdateSandboxPositionUI called with unsupported SandboxItemType " +
                                  engine::NameOf(item.m_Type));
    VisitEditPanel(item, [](const auto& panel, const auto& object) {
        if (panel.IsActiveAndEnabled()) panel.RefreshPosition(object);
    });
}

void SandboxUndo::RefreshEditInfoForSelectedItem() {
    const SandboxItem* item = SandboxSelectionSet::GetSelectedItem();
    // Stops if nothing or several items are selected, since GetSelectedItem then returns null.
    if (!item || !item->Object().IsActive()) return;
    // Only open panels need this; the others refresh when they open.
    VisitEditPanel(*item, [](auto& panel, auto& object) { RefreshIfOpen(panel, object); });
    const GameUI& ui = *GameUI::m_Instance;
    // Vehicles, ramps and custom shapes have further panels, which are refreshed here by hand.
    if (Vehicle* vehicle = SandboxSelectionSet::GetSelectedVehicle()) {
        RefreshIfOpen(*ui.m_SandboxEditVehiclePhysics, *vehicle);
        RefreshIfOpen(*ui.m_SandboxEditVehicleCheckpoints, *vehicle);
    }
    if (Ramp* ramp = SandboxSelectionSet::GetSelectedRamp())
        RefreshIfOpen(*ui.m_SandboxEditRampSpline, *ramp);
    if (CustomShape* shape = SandboxSelectionSet::GetSelectedCustomShape())
        RefreshIfOpen(*ui.m_SandboxEditCustomShapeTools, *shape);
}

void SandboxUndo::RefreshSandboxPanels() {
    RefreshIfOpen(*GameUI::m_Instance->m_SandboxResources);
    RefreshIfOpen(*GameUI::m_Instance->m_SandboxSettings);
}
