#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "foundation/Lives.h"
#include "records/bridge/BridgeMaterialType.h"

// Whether the bridge keeps to the rules of its level. One that doesn't may still be simulated, but its result
// counts for nothing.
class BridgeCheat {
  public:
    static constexpr int32_t MIN_COST_WHEN_USING_ROAD = 70;

    static inline OfLevel<bool> m_Cheated{false};
    // The rewards that the player has chosen for this level, and its retries.
    static inline OfLevel<bool> m_ForceUnlimitedBudget{false};
    static inline OfLevel<bool> m_ForceUnlimitedMaterial{false};
    static inline std::map<BridgeMaterialType, int32_t> m_NumMaterialsUsed;
    static inline OfLevel<std::string> m_FindingKey{};  // of its text, which may name a material
    static inline OfLevel<BridgeMaterialType> m_FindingMaterial{BridgeMaterialType::INVALID};

    static void Init();
    static void Clear();
    static bool CheckForCheating(float cost);  // 0 asks for the present cost
    static void OnBridgeChanged();             // which may have mended it
    static std::string DescribeFinding();      // for the player; empty where the rules are kept
    static bool UsingMoreMaterialsThanAllowed();
    static bool BridgeCostValid(int32_t cost);

  private:
    static void InitNumMaterialsUsed();
    static void ResetNumMaterialsUsed();
    static void CollectNumMaterialsUsed();
    static bool BridgeHasMoreThanNumAllowedMaterials();
};
