/*
 * Keeps the level editor's side menu in step with SandboxSelectionSet. A single item gets the
 * panel that VisitEditPanel finds for it, several items share m_SandboxEdit, and an empty
 * selection hides the menu. ActivateSandboxSubMenu does the switching: Update has it called for
 * several items, while the way back to one item starts in Panel_SandboxEdit::Update. LateUpdate
 * records the selected item, so that a later switch can tell whether the item is another one.
 */
#include "ui/sandbox/Panel_SandboxMenu.h"

#include <algorithm>
#include <array>

#include "engine/content/FieldValues.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/controls/ScrollView.h"
#include "foundation/Localize.h"
#include "input/PointerEvents.h"
#include "level/SandboxItem.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "level/objects/SupportPillar.h"
#include "level/shapes/CustomShape.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/sandbox/SandboxCopies.h"
#include "ui/sandbox/VisitEditPanel.h"
#include "view/ScreenMessage.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(Panel_SandboxMenu, m_PointerEvents, m_Fade, m_DuplicateButton, m_DeleteButton)

using engine::SceneObject;

namespace {

// A panel missing here would stay open beside the next one, and IsEditMenu wouldn't know it. The
// size has to match the list: 22 with 21 entries would leave a null pointer at the end, which the
// loops over the panels dereference.
std::array<const engine::Component*, 21> SubMenus() {
    const GameUI& ui = *GameUI::m_Instance;
    return {ui.m_SandboxEdit,
            ui.m_SandboxEditAnchor,
            ui.m_SandboxEditZedAxisVehicle,
            ui.m_SandboxEditCheckpoint,
            ui.m_SandboxEditCustomShape,
            ui.m_SandboxEditCustomShapeTools,
            ui.m_SandboxEditFlyingObject,
            ui.m_SandboxEditRock,
            ui.m_SandboxEditPillar,
            ui.m_SandboxEditSupportPillar,
            ui.m_SandboxEditHydraulicsPhase,
            ui.m_SandboxEditVehicleRestartPhase,
            ui.m_SandboxEditPlatform,
            ui.m_SandboxEditRamp,
            ui.m_SandboxEditRampSpline,
            ui.m_SandboxEditTerrain,
            ui.m_SandboxEditVehicle,
            ui.m_SandboxEditVehicleCheckpoints,
            ui.m_SandboxEditVehiclePhysics,
            ui.m_SandboxEditVehicleStopTrigger,
            ui.m_SandboxEditWater};
}

}  // namespace

void Panel_SandboxMenu::Enabled() {
    CheckForMultipleSelection();
}

void Panel_SandboxMenu::Started() {
    Connect(*m_DuplicateButton, this, &Panel_SandboxMenu::OnDuplicate);
    Connect(*m_DeleteButton, this, &Panel_SandboxMenu::OnDelete);
}

void Panel_SandboxMenu::Update() {
    if (SandboxSelectionSet::IsEmpty()) return Object().SetActive(false);
    CheckForMultipleSelection();
    // Make the menu transparent while items are dragged behind it.
    const bool isInTheWay = SandboxSelectionSet::SelectionFollowsMouse() && m_PointerEvents->m_IsHovering;
    // Set in each frame with a selection, so the menu turns opaque again once the drag ends or the
    // pointer leaves it.
    m_Fade->m_Alpha = isInTheWay ? 0.15f : 1.0f;
}

// After "Copy", the open panel goes on to the copy by itself. It stays where it is scrolled to, so that the
// next press makes another copy.
void Panel_SandboxMenu::LateUpdate() {
    SandboxItem* item = SandboxSelectionSet::GetSelectedItem();
    // Without a single selected item, the last one stays recorded. If it is selected again, it
    // doesn't count as another item.
    if (!item) return;
    m_LastItem = item;
    m_LastPosition = item->GetTransform().Position();
}

void Panel_SandboxMenu::ScrollToTopOfAnotherItem() {
    const SandboxItem* item = SandboxSelectionSet::GetSelectedItem();
    if (!item || item == m_LastItem) return;
    // Undo may put a new item in the place of the last one. To the player, it is still the same.
    if (item->GetTransform().Position() == m_LastPosition && Object().IsActiveInTree()) return;
    // Hidden panels are scrolled too, because this runs before the new panel is shown.
    for (auto* view : Object().GetAllBelow<engine::ScrollView>(engine::InactiveToo)) {
        // The second click of a double click isn't meant for the row that comes under the pointer.
        if (view->VerticalPosition() < 1.0f) engine::IgnoreSecondClickOn(Object());
        view->ScrollToTop();
    }
}

// Given the panel m_SandboxEditRock, the first pass hides the 20 others and the second shows this
// one. Null matches no panel, so the first pass hides all 21 and the second shows none.
void Panel_SandboxMenu::ActivateSandboxSubMenu(const SceneObject* menuToActivate) {
    ScrollToTopOfAnotherItem();
    // The second click of a double click isn't meant for the new menu.
    if (menuToActivate && !menuToActivate->IsActiveInTree()) engine::IgnoreSecondClickOn(Object());
    // Close the old panel before opening the new one: closing may change the object that the new panel shows.
    for (const bool isShown : {false, true})
        for (const engine::Component* panel : SubMenus())
            if ((&panel->Object() == menuToActivate) == isShown) SetShown(*panel, isShown);
}

void Panel_SandboxMenu::MaybeActivateEditSubmenu() {
    if (SandboxSelectionSet::GetSelectedItem()) OnSandboxEditItem();
}

void Panel_SandboxMenu::OnSandboxEditItem() {
    ActivateSandboxSubMenu(GetEditMenuForSelection());
}

void Panel_SandboxMenu::CheckForMultipleSelection() {
    if (!SandboxSelectionSet::MultipleItemsSelected()) return;
    const SceneObject& container = GameUI::m_Instance->m_SandboxEdit->Object();
    // Update comes here in each frame with a selection, so the panels are switched only if the
    // shared one isn't open yet.
    if (!container.IsActiveInTree()) ActivateSandboxSubMenu(&container);
}

SceneObject* Panel_SandboxMenu::GetEditMenuForSelection() const {
    const SandboxItem* item = SandboxSelectionSet::GetSelectedItem();
    if (!item) return &GameUI::m_Instance->m_SandboxEdit->Object();
    SceneObject* menu = nullptr;
    // `menu` stays null if no panel is visited, and ActivateSandboxSubMenu then hides them all.
    VisitEditPanel(*item, [&](const engine::Component& panel, const auto&) { menu = &panel.Object(); });
    return menu;
}

SceneObject* Panel_SandboxMenu::GetActiveSubMenu() const {
    for (const engine::Component* panel : SubMenus())
        if (panel->Object().IsActiveInTree()) return &panel->Object();
    return nullptr;
}

bool Panel_SandboxMenu::IsEditMenu(const SceneObject* menu) const {
    return std::ranges::any_of(SubMenus(), [&](const auto* panel) { return &panel->Object() == menu; });
}

void Panel_SandboxMenu::OnDuplicate() {
    if (SandboxSelectionSet::ContainsType<SupportPillar>())
        ScreenMessage::ShowEditorHint("UI_PILLARS_ARE_NOT_COPIED");
    m_DuplicatedItems.clear();
    // An item that gives no copy is left out: if one of three fails, the other two copies go on.
    // The selection is replaced only after this loop, which walks through it.
    for (SandboxItem* item : SandboxSelectionSet::m_Items)
        if (SandboxItem* copy = item->TryDuplicate()) m_DuplicatedItems.emplace_back(copy);
    // With no copy at all, the selection stays as it was and no undo snapshot is taken.
    if (m_DuplicatedItems.empty()) return InterfaceAudio::PlayErrorBeep();
    SandboxCopies::FinalizePlacement(m_DuplicatedItems);

    InterfaceAudio::Play("ui_build_generic_place");
    SandboxSelectionSet::CancelSelection();
    for (SandboxItem* copy : m_DuplicatedItems) SandboxSelectionSet::SelectItem(copy);
    SandboxUndo::SnapShotIfChanged();
}

void Panel_SandboxMenu::OnDelete() {
    InterfaceAudio::Play("ui_menu_select");
    if (!SandboxSelectionSet::ContainsType<CustomShape>()) return SandboxSelectionSet::Delete();
    // Cancel deletes nothing. If another message is already open, the question isn't shown and
    // nothing is deleted either.
    PopUpMessage::AskBeforeLoss(Localize::Get("POPUP_DELETE_SHAPES_CONFIRM"), [this] { ConfirmOnDelete(); });
}

void Panel_SandboxMenu::ConfirmOnDelete() {
    // Deletes what is selected when the player confirms, not what was selected when the question
    // appeared.
    SandboxSelectionSet::Delete();
}
