/*
 * Lets the player choose the material to build with and shows how many pieces are left.
 * MaterialSlots ties each material to its button, counter and budget, and most steps loop over it.
 * A press goes through OnPress and OnMaterial to SelectMaterial, which stores the choice in
 * Bridge::m_BuildMaterialType. Update then follows the other tools, Budget and the plan of the
 * piece being drawn. The two roads share one budget and one key, and m_RoadButtonWithFocus tells
 * which of them is in front.
 */
#include "ui/build/bars/Panel_Materials.h"

#include <algorithm>
#include <array>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/content/FieldValues.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/ui/Element.h"
#include "foundation/GameState.h"
#include "foundation/GameStateManager.h"
#include "input/Binding.h"
#include "input/BindingType.h"
#include "input/Bindings.h"
#include "records/bridge/BridgeMaterialType.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/MaterialLimit.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "ui/build/tooltips/ToolTipText.h"
#include "ui/widgets/TwoStateButton.h"
#include "view/ScreenMessage.h"
#include "view/audio/BridgeAudio.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(Panel_Materials, m_RoadGroupRectTransform, m_RoadButton, m_ReinforcedRoadButton, m_WoodButton,
          m_SteelButton, m_HydraulicsButton, m_RopeButton, m_CableButton, m_SpringButton, m_RoadMaterialLimit,
          m_ReinforcedRoadMaterialLimit, m_WoodMaterialLimit, m_SteelMaterialLimit, m_HydraulicsMaterialLimit,
          m_RopeMaterialLimit, m_CableMaterialLimit, m_SpringMaterialLimit)

namespace {

constexpr float UnfocusedRoadScale = 0.6f;
// Position of both road buttons while reinforced road has the focus, in canvas units.
constexpr float ReinforcedRoadGroupX = -7.3f;

// Links a material to its widgets in Panel_Materials and to its numbers in Budget.
struct MaterialSlot {
    BridgeMaterialType type;
    engine::Ref<TwoStateButton> Panel_Materials::*button;
    engine::Ref<MaterialLimit> Panel_Materials::*counter;
    // References, so that the table, though built at compile time, gives Budget's present numbers.
    const int32_t& budget;
    const int32_t& remaining;
    const bool* isAllowed;  // null: always allowed
};

// A material without an entry here has no button: FindMaterialButton returns null for it, and the
// loops pass it by. Both roads refer to the same budget and the same remainder.
constexpr auto MaterialSlots = [] {
    using enum BridgeMaterialType;
    using P = Panel_Materials;
    using B = Budget;
    return std::to_array<MaterialSlot>({
        {ROAD, &P::m_RoadButton, &P::m_RoadMaterialLimit, B::m_RoadBudget, B::m_RoadLeft, nullptr},
        {REINFORCED_ROAD, &P::m_ReinforcedRoadButton, &P::m_ReinforcedRoadMaterialLimit, B::m_RoadBudget,
         B::m_RoadLeft, &B::m_AllowReinforcedRoad},
        {WOOD, &P::m_WoodButton, &P::m_WoodMaterialLimit, B::m_WoodBudget, B::m_WoodLeft, &B::m_AllowWood},
        {STEEL, &P::m_SteelButton, &P::m_SteelMaterialLimit, B::m_SteelBudget, B::m_SteelLeft,
         &B::m_AllowSteel},
        {HYDRAULICS, &P::m_HydraulicsButton, &P::m_HydraulicsMaterialLimit, B::m_HydraulicBudget,
         B::m_HydraulicLeft, &B::m_AllowHydraulic},
        {ROPE, &P::m_RopeButton, &P::m_RopeMaterialLimit, B::m_RopeBudget, B::m_RopeLeft, &B::m_AllowRope},
        {CABLE, &P::m_CableButton, &P::m_CableMaterialLimit, B::m_CableBudget, B::m_CableLeft,
         &B::m_AllowCable},
        {SPRING, &P::m_SpringButton, &P::m_SpringMaterialLimit, B::m_SpringBudget, B::m_SpringLeft,
         &B::m_AllowSpring},
    });
}();

TwoStateButton* FindMaterialButton(const Panel_Materials& panel, BridgeMaterialType type) {
    const auto slot = std::ranges::find(MaterialSlots, type, &MaterialSlot::type);
    return slot == MaterialSlots.end() ? nullptr : (panel.*slot->button).Get();
}

void UpdateRoadButton(TwoStateButton& button, const std::string& name, bool hasFocus) {
    const float scale = hasFocus ? 1.0f : UnfocusedRoadScale;
    // A button without focus gets 0.6 and its face 1 / 0.6, about 1.67. Multiplied, that is 1, so
    // the face keeps its full width and height.
    button.GetTransform().SetLocalScale({scale, scale, scale});
    // The button without focus is scaled down. Scale its visible face up again, so that a finger can still
    // hit it.
    button.Object().FindChild("Face")->transform.SetLocalScale({1.0f / scale, 1.0f / scale, 1.0f});
    const Binding* binding = Bindings::GetBinding(BindingType::SELECT_ROAD);
    // The player never sees this text: MaterialToolTipText shows a translated one.
    button.Object().Get<ToolTipText>()->m_Text =
        name + "\n(Hotkey: " + (binding ? binding->GetTooltipBindingString() : "") + ")";
}

}  // namespace

// A material is chosen when the pointer goes down on its button, not when it is released.
void Panel_Materials::Enabled() {
    // Must be paired with Disabled. Without the removal there, each further Enabled would add a
    // second handler, and one press would count twice.
    for (const MaterialSlot& slot : MaterialSlots)
        (this->*slot.button)->m_PointerDownEvent.Add(this, [this, type = slot.type] { OnPress(type); });
}

void Panel_Materials::Disabled() {
    for (const MaterialSlot& slot : MaterialSlots) (this->*slot.button)->m_PointerDownEvent.RemoveAll();
}

void Panel_Materials::Update() {
    // RefreshLimits may fall back to the regular road and so move the focus. The key hint depends
    // on the focus and therefore comes last.
    UpdateTraceToolDucking();
    RefreshLimits();
    RefreshRoadKeyHint();
}

void Panel_Materials::OnLayoutLoaded() {
    for (const MaterialSlot& slot : MaterialSlots)
        InitSlot(*(this->*slot.button), *(this->*slot.counter), slot.budget);
    // Has to follow the loop, which turns all buttons off. SelectMaterial turns the road's button
    // on again even if road was the chosen material before.
    SelectMaterial(BridgeMaterialType::ROAD);
}

void Panel_Materials::InitSlot(TwoStateButton& button, MaterialLimit& materialLimit, int limit) {
    button.TurnOff();
    // This is the level's full limit. From the next Update on, RefreshLimits decides about the
    // counter and shows what is left.
    SetShown(materialLimit, limit < Budget::UNLIMITED_MATERIAL_BUDGET);
    materialLimit.Set(limit);
}

void Panel_Materials::OnPress(BridgeMaterialType materialType) {
    if (Panel_HydraulicsController::IsOpen()) return;
    OnMaterial(materialType);
    // Another material gives up the selected joint; a change between the two roads keeps it. A
    // road that the level doesn't offer doesn't come to the front.
    if (!BridgeMaterials::IsRoadMaterial(materialType))
        BridgeJointPlacement::CancelSelection();
    else if (!Budget::HasZeroBudget(materialType))
        SetRoadButtonFocus(*GetMaterialButton(materialType));
}

void Panel_Materials::ShowUnavailableMessage(BridgeMaterialType materialType) {
    constexpr float Seconds = 3.0f;
    InterfaceAudio::PlayErrorBeep();
    ScreenMessage::Show(ScreenMessage::GetBuildModeLocation(),
                        BridgeMaterials::DescribeLimit("UI_NOT_IN_THIS_LEVEL", materialType), Seconds);
}

void Panel_Materials::OnMaterial(BridgeMaterialType materialType) {
    const TwoStateButton* button = GetMaterialButton(materialType);
    if (!button) return;
    // Happens before the budget is checked, so even a press on an unavailable material discards
    // the copy.
    ClipboardManager::ClearClipboard();
    if (Budget::HasZeroBudget(materialType)) return ShowUnavailableMessage(materialType);
    // A ducked button is on, but another tool is in use. Pressing it must lead back to building,
    // so it doesn't count as in use.
    const bool isInUse = button->IsOn() && !button->IsDucked();
    if (isInUse || !SelectMaterial(materialType)) return;
    BridgeAudio::PlayMaterialSelect(materialType);
    GameToolMode::SetMode(GameToolModeType::BUILD);
}

// Returns whether the choice changed anything, which OnMaterial needs to decide about the sound.
// The button, the trace and the tool mode are set in either case.
bool Panel_Materials::SelectMaterial(BridgeMaterialType materialType) {
    const TwoStateButton* button = GetMaterialButton(materialType);
    if (!button) return false;
    TurnOnSelectedMaterial(materialType);
    BridgeTrace::TurnOffTracing();
    // The tool is switched only while the game is in its build state, since a layout can also be
    // loaded in another one.
    if (GameToolMode::GetMode() != GameToolModeType::BUILD &&
        GameStateManager::GetState() == GameState::BUILD)
        GameToolMode::SetMode(GameToolModeType::BUILD);
    // The same material again: true only if its button is still ducked, which means that the
    // player returns from another tool.
    if (materialType == Bridge::m_BuildMaterialType) return button->IsDucked();
    // Stores the new material and turns off the button of the old one. After a change from wood to
    // steel, steel is on already and wood goes off here.
    TurnOffSelectedMaterial(std::exchange(Bridge::m_BuildMaterialType, materialType));
    return true;
}

void Panel_Materials::TurnOnSelectedMaterial(BridgeMaterialType material) {
    TwoStateButton* button = FindMaterialButton(*this, material);
    if (!button) return;
    button->TurnOn();
    if (BridgeMaterials::IsRoadMaterial(material)) SetRoadButtonFocus(*button);
}

void Panel_Materials::TurnOffSelectedMaterial(BridgeMaterialType material) {
    // A material without a button is passed over without the warning that GetMaterialButton logs.
    if (TwoStateButton* button = FindMaterialButton(*this, material)) button->TurnOff();
}

TwoStateButton* Panel_Materials::GetMaterialButton(BridgeMaterialType materialType) const {
    TwoStateButton* button = FindMaterialButton(*this, materialType);
    if (!button)
        engine::LogWarning("Unexpected materialType in PanelMaterials.GetMaterialButton: " +
                           engine::NameOf(materialType));
    return button;
}

void Panel_Materials::SetRoadButtonFocus(TwoStateButton& button) {
    // RefreshLimits goes by this pointer too: of the two roads, only the one in front shows its
    // counter.
    m_RoadButtonWithFocus = &button;
    const bool isRegular = RegularRoadHasFocus();
    m_RoadGroupRectTransform->SetPosition(
        {isRegular ? 0.0f : ReinforcedRoadGroupX, m_RoadGroupRectTransform->Position().y});
    UpdateRoadButton(*m_RoadButton, "Road", isRegular);
    UpdateRoadButton(*m_ReinforcedRoadButton, "Reinforced Road", !isRegular);
}

BridgeMaterialType Panel_Materials::GetRoadForKey() const {
    const bool isRoadInUse = BridgeMaterials::IsRoadMaterial(Bridge::m_BuildMaterialType) &&
                             GameToolMode::GetMode() == GameToolModeType::BUILD;
    // The key swaps the roads if one is in use, and otherwise brings back the one in front. With
    // the regular road in front and in use, true != true gives reinforced road; with the eraser in
    // use, true != false gives the regular one. Where reinforced road isn't allowed, the result is
    // the regular road in every case.
    const bool isRegular = RegularRoadHasFocus() != isRoadInUse || !Budget::m_AllowReinforcedRoad;
    return isRegular ? BridgeMaterialType::ROAD : BridgeMaterialType::REINFORCED_ROAD;
}

// Only the road that the key would choose now has it on its button and in its tooltip.
void Panel_Materials::RefreshRoadKeyHint() {
    const bool isRegular = GetRoadForKey() == BridgeMaterialType::ROAD;
    const auto setKey = [](const TwoStateButton& button, bool hasKey) {
        // KeyHint and MaterialToolTipText both read this type, so the label and the tooltip change
        // together.
        button.Object().Get<ToolTipText>()->m_BindingType =
            hasKey ? BindingType::SELECT_ROAD : BindingType::NONE;
    };
    setKey(*m_RoadButton, isRegular);
    setKey(*m_ReinforcedRoadButton, !isRegular);
}

void Panel_Materials::UpdateTraceToolDucking() {
    for (const MaterialSlot& slot : MaterialSlots) UpdateDuckingForButton(*(this->*slot.button));
}

// Dims the chosen material's button (ducks it) while another tool is in use.
void Panel_Materials::UpdateDuckingForButton(TwoStateButton& button) {
    // Only a button that is on can be ducked. All others are reset, so a button that was turned
    // off while ducked doesn't stay dim.
    if (button.IsOn() &&
        (BridgeTrace::IsTracingActive() || GameToolMode::GetMode() != GameToolModeType::BUILD))
        button.Duck();
    else
        button.UnDuck();
}

void Panel_Materials::RefreshLimits() {
    UpdateMaterialLimits();
    // A level can forbid reinforced road while it is chosen. The choice then returns to the
    // regular road, before the loop below hides the button.
    if (m_ReinforcedRoadButton->IsOn() && !Budget::m_AllowReinforcedRoad)
        SelectMaterial(BridgeMaterialType::ROAD);
    for (const MaterialSlot& slot : MaterialSlots) {
        const TwoStateButton* button = this->*slot.button;
        // Neither an unlimited material nor one with a budget of 0 shows a number.
        const bool isLimited = slot.budget != Budget::UNLIMITED_MATERIAL_BUDGET && slot.budget != 0;
        const bool isInFront = !BridgeMaterials::IsRoadMaterial(slot.type) || button == m_RoadButtonWithFocus;
        SetShown(*(this->*slot.counter), isLimited && isInFront);
        // Switches the button's parent, so that everything below it disappears along with the
        // button.
        if (slot.isAllowed) button->Object().Parent()->SetActive(*slot.isAllowed);
    }
}

// While the player draws, the counters already show what letting go would leave.
void Panel_Materials::UpdateMaterialLimits() {
    const PlacementPlan& plan = BridgeJointPlacement::m_Plan;
    for (const MaterialSlot& slot : MaterialSlots)
        (this->*slot.counter)->Set(slot.remaining - plan.CountPieces(slot.type));
}

void Panel_Materials::SetMaterialIconsAlpha() {
    // Goes by the level's budget, not by what is left: a material that is used up keeps its full
    // brightness.
    for (const MaterialSlot& slot : MaterialSlots)
        (this->*slot.button)->SetAlpha(slot.budget > 0 ? 1.0f : DISABLED_ALPHA);
}

void Panel_Materials::SetIconsInteractive(bool interactable) {
    for (const MaterialSlot& slot : MaterialSlots)
        (this->*slot.button)->m_Button->m_IsInteractable = interactable;
}
