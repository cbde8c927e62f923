#include "ui/sandbox/Panel_SandboxMenu.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/FieldValues.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Pointer.h"
#include "foundation/Localize.h"
#include "game/GameStateSandbox.h"
#include "input/PointerEvents.h"
#include "level/SandboxItem.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "level/objects/SupportPillar.h"
#include "level/shapes/CustomShape.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/vehicles/Vehicle.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/sandbox/SandboxSubMenus.h"
#include "view/Cameras.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(Panel_SandboxMenu, m_PointerEvents, m_Fade, m_DuplicateButton, m_DeleteButton)

using engine::SceneObject;

namespace {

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

struct Copy {
    SandboxItem* item;
    const TerrainIsland* ground;  // the terrain below the original
};

void MoveBySquares(const SandboxItem& item, int squares) {
    const float way = static_cast<float>(squares) * GameUI::m_Instance->m_GridSpacing;
    item.GetTransform().SetPosition(item.GetTransform().Position() + engine::Vector3(way, 0.0f));
}

bool HasRoom(const SandboxItem& item, const TerrainIsland* ground) {
    const auto* anchor = item.Object().Get<BridgeJoint>();
    if (anchor)
        return item.TargetPosIsValid(anchor->Position()) &&
               !BridgeJoints::JointOverlapsOtherJoints(*anchor, GameUI::m_Instance->m_GridSpacing);
    const auto* vehicle = item.Object().Get<Vehicle>();
    return !vehicle || (!vehicle->IsInGround() && !vehicle->IsInTheWay() && vehicle->IsWholeAbove(ground));
}

// Moves the copies of a group sideways, all by the same number of squares, to the nearest place with room for
// each of them. They stay where they are if there is none.
void FindRoomTogether(const std::vector<Copy>& copies) {
    constexpr int FarthestSquares = 200;
    int moved = 0;
    const auto moveTo = [&](int squares) {
        for (const Copy& copy : copies) {
            MoveBySquares(*copy.item, squares - moved);
            copy.item->UpdatePolygonShapes();
        }
        moved = squares;
    };
    for (int squares = 0; squares <= FarthestSquares; squares = squares > 0 ? -squares : 1 - squares) {
        moveTo(squares);  // 0, 1, -1, 2 ...
        if (std::ranges::all_of(copies, [](const Copy& copy) { return HasRoom(*copy.item, copy.ground); }))
            return;
    }
    moveTo(0);
}

// Moves the view so that the copies can be seen, in case they have found room only outside the picture.
void ShowCopies(const std::vector<Copy>& copies) {
    const float middle = Cameras::View().Position().x;
    const auto distance = [&](const Copy& copy) {
        return std::fabs(copy.item->GetTransform().Position().x - middle);
    };
    GameStateSandbox::GlideTo(*std::ranges::max_element(copies, {}, distance)->item);
}

// Moves a copied anchor to the right until it has room. Then ends the move as after a drag.
void Settle(SandboxItem& copy) {
    while (copy.Object().Get<BridgeJoint>() && !HasRoom(copy, nullptr)) MoveBySquares(copy, 1);
    copy.FinalizeMovement();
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
    m_Fade->m_Alpha = isInTheWay ? 0.15f : 1.0f;
}

void Panel_SandboxMenu::ActivateSandboxSubMenu(const SceneObject* menuToActivate) {
    if (menuToActivate && !menuToActivate->IsActiveInTree()) engine::PanelAppeared(Object());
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
    if (!container.IsActiveInTree()) ActivateSandboxSubMenu(&container);
}

SceneObject* Panel_SandboxMenu::GetEditMenuForSelection() const {
    const SandboxItem* item = SandboxSelectionSet::GetSelectedItem();
    if (!item) return &GameUI::m_Instance->m_SandboxEdit->Object();
    SceneObject* menu = nullptr;
    WithEditPanelOf(*item, [&](const engine::Component& panel, const auto&) { menu = &panel.Object(); });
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
        GameUI::ShowMessage(ScreenMessageLocation::TOP_CENTER, Localize::Get("UI_PILLARS_ARE_NOT_COPIED"),
                            6.0f);
    m_DuplicatedItems.clear();
    std::vector<Copy> copies;
    for (SandboxItem* item : SandboxSelectionSet::m_Items) {
        SandboxItem* copy = item->TryDuplicate();
        if (!copy) continue;
        m_DuplicatedItems.emplace_back(copy);
        copies.push_back({copy, TerrainIslands::FindBelow(item->GetTransform().Position().x)});
    }
    if (copies.empty()) return InterfaceAudio::PlayErrorBeep();

    if (copies.size() > 1) FindRoomTogether(copies);
    for (SandboxItem* copy : m_DuplicatedItems) Settle(*copy);
    InterfaceAudio::Play("ui_build_generic_place");
    SandboxSelectionSet::CancelSelection();
    for (SandboxItem* copy : m_DuplicatedItems) SandboxSelectionSet::SelectItem(copy);
    ShowCopies(copies);
    SandboxUndo::SnapShotIfChanged();
}

void Panel_SandboxMenu::OnDelete() {
    InterfaceAudio::Play("ui_menu_select");
    if (!SandboxSelectionSet::ContainsType<CustomShape>()) return SandboxSelectionSet::Delete();
    PopUpMessage::AskBeforeLoss(Localize::Get("POPUP_DELETE_SHAPES_CONFIRM"), [this] { ConfirmOnDelete(); });
}

void Panel_SandboxMenu::ConfirmOnDelete() {
    SandboxSelectionSet::Delete();
}
