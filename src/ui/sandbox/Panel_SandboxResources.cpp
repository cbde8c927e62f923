/*
 * Shows the level's cost, budgets and material permissions, and writes toggle clicks back to
 * Budget. OptionalMaterials pairs each toggle with its flag in Budget, so connecting, refreshing
 * and hiding the toggles go through one list. Created connects the clicks, Opened brings all rows
 * up to date, and Update keeps the height right.
 */
#include "ui/sandbox/Panel_SandboxResources.h"

#include <algorithm>

#include "bridge/Budget.h"
#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Device.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "level/editor/SandboxUndo.h"
#include "ui/GameUI.h"
#include "ui/sandbox/fields/SandboxControls.h"
#include "ui/sandbox/fields/SandboxInputField.h"

FIELDS_OF_DERIVED(Panel_SandboxResources, SandboxDropdownPanel, m_CurrentCost, m_CashBudget, m_RoadBudget,
                  m_ReinforcedRoadBudget, m_WoodBudget, m_SteelBudget, m_HydraulicBudget, m_RopeBudget,
                  m_CableBudget, m_SpringBudget, m_RoadToggle, m_ReinforcedRoadToggle, m_WoodToggle,
                  m_SteelToggle, m_HydraulicToggle, m_RopeToggle, m_CableToggle, m_SpringToggle)

std::array<Panel_SandboxResources::OptionalMaterial, 7> Panel_SandboxResources::OptionalMaterials() const {
    // Both members of an entry are references, so a copy of an entry still leads to the same
    // toggle and the same flag. The toggles are dereferenced here, so all seven must be set before
    // Created makes the first call.
    return {{{*m_ReinforcedRoadToggle, Budget::m_AllowReinforcedRoad},
             {*m_WoodToggle, Budget::m_AllowWood},
             {*m_SteelToggle, Budget::m_AllowSteel},
             {*m_HydraulicToggle, Budget::m_AllowHydraulic},
             {*m_RopeToggle, Budget::m_AllowRope},
             {*m_CableToggle, Budget::m_AllowCable},
             {*m_SpringToggle, Budget::m_AllowSpring}}};
}

void Panel_SandboxResources::Created() {
    SandboxDropdownPanel::Created();
    m_RoadBudget->m_LinkedField = m_ReinforcedRoadBudget;  // both kinds of road share one limit
    for (const OptionalMaterial material : OptionalMaterials())
        SandboxControls::OnToggleClicked(material.toggle, [this, material](bool isOn) {
            // The flag has to change before RefreshToggles, which sets the toggle from it and
            // would otherwise turn it back. The snapshot comes last, so that it can record the new
            // flag.
            material.isAllowed = isOn;
            RefreshToggles();
            SandboxUndo::SnapShotIfChanged();
        });
}

void Panel_SandboxResources::Update() {
    // The parent's size may change while the panel is open. The height is set before the base
    // class tests whether the event editor overlaps this panel.
    FitHeight();
    SandboxDropdownPanel::Update();
}

// The panel is as high as all its rows, or fills the space between the bars if that is lower.
void Panel_SandboxResources::FitHeight() const {
    constexpr float FullHeight = 596.0f;
    const float heightOfBars = engine::Device::IsPhone() ? 146.0f : 124.0f;
    engine::Element& panel = *Object().Get<engine::Element>();
    // With a parent 720 high, 720 - 124 = 596 just leaves room for all rows, while on a phone 720
    // - 146 = 574 is the lower value and wins.
    panel.SetSize({panel.Size().x, std::min(FullHeight, panel.ParentElement()->Size().y - heightOfBars)});
}

void Panel_SandboxResources::Opened() {
    FitHeight();
    RefreshProperties();
}

void Panel_SandboxResources::RefreshProperties() const {
    RefreshText();
    RefreshInputFields();
    RefreshToggles();
}

void Panel_SandboxResources::RefreshText() const {
    const std::string cost = Utils::FormatCash(engine::RoundToInt(Budget::m_BridgeCost));
    m_CurrentCost->SetText(Localize::Get("UI_WORKSHOP_BUDGET_COST_COLON", cost));
    m_CurrentCost->m_Color = GameUI::m_Instance->m_YellowTextColor;
}

void Panel_SandboxResources::RefreshInputFields() const {
    for (const auto& field : {m_CashBudget, m_RoadBudget, m_ReinforcedRoadBudget, m_WoodBudget, m_SteelBudget,
                              m_HydraulicBudget, m_RopeBudget, m_CableBudget, m_SpringBudget})
        field->Restore(nullptr);
}

void Panel_SandboxResources::RefreshToggles() const {
    constexpr float ForbiddenAlpha = 0.55f;  // fades its amount, which may be "Unlimited"
    for (const OptionalMaterial material : OptionalMaterials()) {
        material.toggle.SetOn(material.isAllowed);
        // The group that fades is searched for below the toggle's parent and isn't checked for
        // null, so each of these rows needs one.
        material.toggle.Object().Parent()->GetBelow<engine::CanvasGroup>(engine::InactiveToo)->m_Alpha =
            material.isAllowed ? 1.0f : ForbiddenAlpha;
    }
}

void Panel_SandboxResources::EnableMaterialToggles(bool enabled) const {
    // This toggle has no flag in Budget paired with it, so OptionalMaterials leaves it out and it
    // is switched by itself.
    m_RoadToggle->Object().SetActive(enabled);
    for (const OptionalMaterial material : OptionalMaterials()) material.toggle.Object().SetActive(enabled);
}
