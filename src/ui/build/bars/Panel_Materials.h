#pragma once

#include "engine/scene/Component.h"
#include "records/bridge/BridgeMaterialType.h"

namespace engine {
class Element;
}
class MaterialLimit;
class TwoStateButton;

// The buttons of the materials, with what is left of each. The two kinds of road share one place and one
// count: the one with the focus is large, the other small.
class Panel_Materials : public engine::Component {
    FIELDS(Panel_Materials)
    static constexpr float DISABLED_ALPHA = 0.1f;

    engine::Ref<engine::Element> m_RoadGroupRectTransform;
    // Each button stands in a slot of its own, with its counter.
    engine::Ref<TwoStateButton> m_RoadButton, m_ReinforcedRoadButton, m_WoodButton, m_SteelButton,
        m_HydraulicsButton, m_RopeButton, m_CableButton, m_SpringButton;
    engine::Ref<MaterialLimit> m_RoadMaterialLimit, m_ReinforcedRoadMaterialLimit, m_WoodMaterialLimit,
        m_SteelMaterialLimit, m_HydraulicsMaterialLimit, m_RopeMaterialLimit, m_CableMaterialLimit,
        m_SpringMaterialLimit;
    engine::Ref<TwoStateButton> m_RoadButtonWithFocus;

    void Enabled() override;
    void Update() override;
    void Disabled() override;

    void OnLayoutLoaded();
    // True when the choice is worth a sound: the material is new, or another tool was in use.
    bool SelectMaterial(BridgeMaterialType materialType);
    void OnMaterial(BridgeMaterialType materialType);
    static void Refuse(BridgeMaterialType materialType);  // one that the level doesn't have
    void OnRoad() { OnPress(BridgeMaterialType::ROAD); }
    void OnReinforcedRoad() { OnPress(BridgeMaterialType::REINFORCED_ROAD); }
    void OnWood() { OnPress(BridgeMaterialType::WOOD); }
    void OnSteel() { OnPress(BridgeMaterialType::STEEL); }
    void OnHydraulics() { OnPress(BridgeMaterialType::HYDRAULICS); }
    void OnRope() { OnPress(BridgeMaterialType::ROPE); }
    void OnCable() { OnPress(BridgeMaterialType::CABLE); }
    void OnSpring() { OnPress(BridgeMaterialType::SPRING); }

    void TurnOnSelectedMaterial(BridgeMaterialType material);
    void TurnOffSelectedMaterial(BridgeMaterialType material);
    TwoStateButton* GetMaterialButton(BridgeMaterialType materialType) const;  // none, with a warning
    void SetRoadButtonFocus(TwoStateButton& button);
    bool RegularRoadHasFocus() const { return m_RoadButtonWithFocus == m_RoadButton; }
    bool ReinforcedRoadHasFocus() const { return m_RoadButtonWithFocus == m_ReinforcedRoadButton; }
    bool RoadHasFocus() const { return RegularRoadHasFocus() || ReinforcedRoadHasFocus(); }

    void SetMaterialIconsAlpha();
    void RefreshLimits();
    void UpdateMaterialLimits();
    void SetIconsInteractive(bool interactable);

  private:
    static void InitSlot(TwoStateButton& button, MaterialLimit& materialLimit, int limit);
    static void UpdateDuckingForButton(TwoStateButton& button);
    void UpdateTraceToolDucking();
    void OnPress(BridgeMaterialType materialType);
};
