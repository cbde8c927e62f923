/*
 * Copies one material object per template under a parent that outlives scene changes, and files
 * each copy under the type stored in it. Init has to run before the lookups, because GetMaterial
 * reads the map that CreateMaterial fills. Questions about length and collision radius go through
 * GetMaterial and give 0 when the material is missing. Texts take another path: from the type to
 * an English name, and from there to the player's language by replacing words.
 */
#include "bridge/BridgeMaterials.h"

#include "engine/content/FieldValues.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "foundation/Localize.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsFormat.h"

FIELDS_OF(BridgeMaterial, m_MaterialType, m_PricePerMeter, m_MaxLength, m_EdgeMaterial)

void BridgeMaterials::Init() {
    const Prefabs& prefabs = Prefabs::Instance();
    m_RoadMaterial = CreateMaterial(prefabs.m_RoadMaterial);
    m_ReinforcedRoadMaterial = CreateMaterial(prefabs.m_ReinforcedRoadMaterial);
    m_WoodMaterial = CreateMaterial(prefabs.m_WoodMaterial);
    m_SteelMaterial = CreateMaterial(prefabs.m_SteelMaterial);
    m_HydraulicsMaterial = CreateMaterial(prefabs.m_HydraulicsMaterial);
    m_RopeMaterial = CreateMaterial(prefabs.m_RopeMaterial);
    m_CableMaterial = CreateMaterial(prefabs.m_CableMaterial);
    m_BungieRopeMaterial = CreateMaterial(prefabs.m_BungieRopeMaterial);
    m_SpringMaterial = CreateMaterial(prefabs.m_SpringMaterial);
}

// The first call makes the parent, and later calls put their copies under the same one. A null
// template gives null before anything is copied. The parent has to be kept across scenes because
// the static references and the map go on pointing to its children.
BridgeMaterial* BridgeMaterials::CreateMaterial(const engine::SceneObject* prefab) {
    if (!m_MaterialsParent) {
        m_MaterialsParent = &engine::SceneObject::Make("Bridge Materials");
        m_MaterialsParent->KeepAcrossScenes();
    }
    if (!prefab) return nullptr;
    auto* material = engine::SceneObject::Copy(*prefab, m_MaterialsParent).Get<BridgeMaterial>();
    // The key comes from the copy, not from the field of Prefabs it was made from. If two
    // templates carried the same type, the later one would replace the earlier one in the map.
    if (material) m_BridgeMaterials[material->m_MaterialType] = material;
    return material;
}

BridgeMaterial* BridgeMaterials::GetMaterial(BridgeMaterialType type) {
    const auto found = m_BridgeMaterials.find(type);
    if (found != m_BridgeMaterials.end()) return found->second;
    engine::LogWarning("Trying to look up a material that isn't loaded: " + engine::NameOf(type));
    return nullptr;
}

float BridgeMaterials::GetMaxEdgeLength(BridgeMaterialType type) {
    const BridgeMaterial* material = GetMaterial(type);
    return material ? material->m_MaxLength : 0.0f;
}

bool BridgeMaterials::IsRoadMaterial(BridgeMaterialType type) {
    return type == BridgeMaterialType::ROAD || type == BridgeMaterialType::REINFORCED_ROAD;
}

std::string BridgeMaterials::GetMaterialDisplayName(BridgeMaterialType type) {
    switch (type) {
        case BridgeMaterialType::ROAD:
            return "Road";
        case BridgeMaterialType::REINFORCED_ROAD:
            return "Reinforced Road";
        case BridgeMaterialType::WOOD:
            return "Wood";
        case BridgeMaterialType::STEEL:
            return "Steel";
        case BridgeMaterialType::HYDRAULICS:
            return "Hydraulics";
        case BridgeMaterialType::ROPE:
            return "Rope";
        case BridgeMaterialType::CABLE:
            return "Cable";
        case BridgeMaterialType::SPRING:
            return "Spring";
        default:  // also for bungee cords, which players can't build
            return "Unknown Material";
    }
}

engine::SceneObject* BridgeMaterials::GetLinkPrefabFromMaterial(BridgeMaterialType type) {
    const Prefabs& prefabs = Prefabs::Instance();
    switch (type) {
        case BridgeMaterialType::ROPE:
            return prefabs.m_RopeLink;
        case BridgeMaterialType::CABLE:
            return prefabs.m_CableLink;
        case BridgeMaterialType::SPRING:
            return prefabs.m_SpringCoilLink;
        default:
            return prefabs.m_ErrorLink;
    }
}

// Not every material needs to have physics data, so a missing m_EdgeMaterial gives 0 just as a
// missing material does.
float BridgeMaterials::GetCollisionRadius(BridgeMaterialType type) {
    const BridgeMaterial* material = GetMaterial(type);
    return material && material->m_EdgeMaterial ? material->m_EdgeMaterial->collisionRadius : 0.0f;
}

// With a road radius of 0.1, for example, the offset is 0.1005. If the road material isn't loaded,
// only the gap of 0.0005 remains.
float BridgeMaterials::GetRoadCollisionOffset() {
    constexpr float Gap = 0.0005f;
    return GetCollisionRadius(BridgeMaterialType::ROAD) + Gap;
}

// A type without an English name, such as a bungee cord, comes back as "Unknown Material", since
// none of the words that LocalizeResources replaces occurs in it.
std::string BridgeMaterials::GetLocalizedName(BridgeMaterialType type) {
    return LocalizeResources(GetMaterialDisplayName(type));
}

std::string BridgeMaterials::DescribeLimit(const char* key, BridgeMaterialType type) {
    return Localize::Get(key, GetLocalizedName(type), Utils::FormatShortest(GetMaxEdgeLength(type)));
}

std::string BridgeMaterials::LocalizeResources(std::string rawText) {
    // Longer names come first: "Road" would also match within "Reinforced Road".
    constexpr std::pair<const char*, const char*> Words[] = {{"Reinforced Road", "MATERIAL_REINFORCED_ROAD"},
                                                             {"Road", "MATERIAL_ROAD"},
                                                             {"Wood", "MATERIAL_WOOD"},
                                                             {"Steel", "MATERIAL_STEEL"},
                                                             {"Hydraulics", "TOOLTIP_HYDRAULICS"},
                                                             {"Hydraulic", "MATERIAL_HYDRAULIC"},
                                                             {"Rope", "MATERIAL_ROPE"},
                                                             {"Cable", "MATERIAL_CABLE"},
                                                             {"Spring", "MATERIAL_SPRING"}};
    // Each round works on the text that the one before has left. That is why "Hydraulics" has to
    // come before "Hydraulic", which would match within it and leave a stray "s".
    for (const auto& [word, key] : Words)
        rawText = Utils::ReplaceAll(std::move(rawText), word, Localize::Get(key));
    return rawText;
}
