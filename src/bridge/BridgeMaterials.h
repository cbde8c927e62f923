#pragma once

#include <map>
#include <string>

#include "bridge/BridgeMaterial.h"
#include "engine/scene/Ref.h"

// Creates the nine materials when the game starts, and answers questions about them by type.
class BridgeMaterials {
  public:
    static inline engine::Ref<BridgeMaterial> m_RoadMaterial;
    static inline engine::Ref<BridgeMaterial> m_ReinforcedRoadMaterial;
    static inline engine::Ref<BridgeMaterial> m_WoodMaterial;
    static inline engine::Ref<BridgeMaterial> m_SteelMaterial;
    static inline engine::Ref<BridgeMaterial> m_HydraulicsMaterial;
    static inline engine::Ref<BridgeMaterial> m_RopeMaterial;
    static inline engine::Ref<BridgeMaterial> m_CableMaterial;
    static inline engine::Ref<BridgeMaterial> m_BungieRopeMaterial;
    static inline engine::Ref<BridgeMaterial> m_SpringMaterial;

    static void Init();
    static BridgeMaterial* CreateMaterial(const engine::SceneObject* prefab);

    // Returns null and logs a warning for a type that has no template.
    static BridgeMaterial* GetMaterial(BridgeMaterialType type);
    static float GetMaxEdgeLength(BridgeMaterialType type);
    static bool IsRoadMaterial(BridgeMaterialType type);
    static std::string GetMaterialDisplayName(BridgeMaterialType type);  // in English
    static std::string GetLocalizedName(BridgeMaterialType type);
    // The text `key`, filled in with the material's name and its longest length.
    static std::string DescribeLimit(const char* key, BridgeMaterialType type);
    static engine::SceneObject* GetLinkPrefabFromMaterial(BridgeMaterialType type);
    static float GetCollisionRadius(BridgeMaterialType type);
    // How far level objects keep from a road's centre line so that they just don't touch it.
    static float GetRoadCollisionOffset();
    // Replaces the English names of materials in a text by those in the player's language.
    static std::string LocalizeResources(std::string rawText);

  private:
    static inline std::map<BridgeMaterialType, BridgeMaterial*> m_BridgeMaterials;
    static inline engine::Ref<engine::SceneObject> m_MaterialsParent;
};
