#pragma once

#include <map>
#include <string>

#include "bridge/BridgeMaterial.h"
#include "engine/scene/Ref.h"

// The nine materials, each living once for as long as the game runs.
class BridgeMaterials {
  public:
    static inline std::map<BridgeMaterialType, BridgeMaterial*> m_BridgeMaterials;
    static inline engine::Ref<engine::SceneObject> m_MaterialsParent;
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

    // None, with a warning, for a type that has no template.
    static BridgeMaterial* GetMaterial(BridgeMaterialType type);
    static float GetMaxEdgeLength(BridgeMaterialType type);
    static bool IsRoadMaterial(BridgeMaterialType type);
    static std::string GetMaterialDisplayName(BridgeMaterialType type);  // English
    static std::string GetLocalizedName(BridgeMaterialType type);
    static std::string SayLimit(const char* key, BridgeMaterialType type);  // with its name and its reach
    static engine::SceneObject* GetLinkPrefabFromMaterial(BridgeMaterialType type);
    static float GetCollisionRadius(BridgeMaterialType type);
    // How far level objects keep from a road's centre line so that they just don't touch it.
    static float GetRoadCollisionOffset();
    // Puts the player's words for materials in place of the English ones.
    static std::string LocalizeResources(std::string rawText);
};
