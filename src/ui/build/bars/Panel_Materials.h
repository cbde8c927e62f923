#pragma once

#include "engine/scene/Component.h"
#include "records/bridge/BridgeMaterialType.h"

namespace engine {
class Element;
}
class MaterialLimit;
class TwoStateButton;

// The buttons that choose the building material, with the number of pieces left. The two kinds of road share
// one place and one number; the road chosen last has the focus, which means that it is the large one.
class Panel_Materials : public engine::Component {
    FIELDS(Panel_Materials)
    static constexpr float DISABLED_ALPHA = 0.1f;

    engine::Ref<engine::Element> m_RoadGroupRectTransform;
    // The parent of each button is a slot that also holds its number.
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
    // Returns true if the choice has changed something: the material is another one, or another tool was in
    // use. The caller then plays a sound.
    bool SelectMaterial(BridgeMaterialType materialType);
    // What a key for a material does: SelectMaterial with a sound, or ShowUnavailableMessage.
    // OnRoad to OnSpring also do what else a press on the material's button does.
    void OnMaterial(BridgeMaterialType materialType);
    static void ShowUnavailableMessage(BridgeMaterialType materialType);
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
    // Null, with a warning, for an unknown type.
    TwoStateButton* GetMaterialButton(BridgeMaterialType materialType) const;
    void SetRoadButtonFocus(TwoStateButton& button);
    bool RegularRoadHasFocus() const { return m_RoadButtonWithFocus == m_RoadButton; }
    bool ReinforcedRoadHasFocus() const { return m_RoadButtonWithFocus == m_ReinforcedRoadButton; }
    // Both roads share a key. If a road is in use, the key changes to the other one.
    BridgeMaterialType GetRoadForKey() const;
    bool RoadHasFocus() const { return RegularRoadHasFocus() || ReinforcedRoadHasFocus(); }

    void SetMaterialIconsAlpha();
    void RefreshLimits();
    void UpdateMaterialLimits();
    void SetIconsInteractive(bool interactable);

  private:
    static void InitSlot(TwoStateButton& button, MaterialLimit& materialLimit, int limit);
    static void UpdateDuckingForButton(TwoStateButton& button);
    void UpdateTraceToolDucking();
    void RefreshRoadKeyHint();
    void OnPress(BridgeMaterialType materialType);
};
