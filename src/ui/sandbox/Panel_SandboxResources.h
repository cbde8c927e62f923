#pragma once

#include <array>

#include "ui/sandbox/SandboxDropdownPanel.h"

namespace engine {
class Label;
class Toggle;
}  // namespace engine
class SandboxInputField;

// The level editor's panel for the money and the pieces of each material that a bridge may use.
class Panel_SandboxResources : public SandboxDropdownPanel {
    FIELDS(Panel_SandboxResources)
    engine::Ref<engine::Label> m_CurrentCost;
    engine::Ref<SandboxInputField> m_CashBudget, m_RoadBudget, m_ReinforcedRoadBudget, m_WoodBudget,
        m_SteelBudget, m_HydraulicBudget, m_RopeBudget, m_CableBudget, m_SpringBudget;
    // These two are hidden, because both kinds of road are always allowed.
    engine::Ref<engine::Toggle> m_RoadToggle, m_ReinforcedRoadToggle;
    engine::Ref<engine::Toggle> m_WoodToggle, m_SteelToggle, m_HydraulicToggle, m_RopeToggle, m_CableToggle,
        m_SpringToggle;

    void RefreshProperties() const;
    void ShowMaterialToggles() const { EnableMaterialToggles(true); }
    void HideMaterialToggles() const { EnableMaterialToggles(false); }

    void Created() override;
    void Opened() override;
    void Update() override;

  private:
    struct OptionalMaterial {
        engine::Toggle& toggle;
        bool& isAllowed;
    };
    std::array<OptionalMaterial, 7> OptionalMaterials() const;

    void FitHeight() const;
    void RefreshText() const;
    void RefreshInputFields() const;
    void RefreshToggles() const;
    void EnableMaterialToggles(bool enabled) const;
};
