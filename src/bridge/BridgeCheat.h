#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "foundation/ScopedState.h"
#include "records/bridge/BridgeMaterialType.h"

// Checks whether the bridge keeps to the rules of its level. A bridge that breaks them can still be
// simulated, but its result doesn't count.
class BridgeCheat {
  public:
    static constexpr int32_t MIN_COST_WHEN_USING_ROAD = 70;  // a cheaper bridge with road isn't credible

    static inline LevelScoped<bool> m_Cheated{false};
    // Rewards that the player has switched on for this level. They stay on when the level is started again.
    static inline LevelScoped<bool> m_ForceUnlimitedBudget{false};
    static inline LevelScoped<bool> m_ForceUnlimitedMaterial{false};
    static inline std::map<BridgeMaterialType, int32_t> m_NumMaterialsUsed;
    // The text key of the broken rule, and the material named in that text.
    static inline LevelScoped<std::string> m_BrokenRuleKey{};
    static inline LevelScoped<BridgeMaterialType> m_BrokenRuleMaterial{BridgeMaterialType::INVALID};

    static void Init();
    static void Clear();
    static bool CheckForCheating(float cost);  // a cost of 0 means: calculate it
    static void OnBridgeChanged();             // checks a cheated bridge again
    static std::string DescribeBrokenRule();   // for the player; empty if no rule is broken
    static bool UsingMoreMaterialsThanAllowed();
    static bool BridgeCostValid(int32_t cost);  // if false, the score isn't sent to the leaderboards

  private:
    static void InitNumMaterialsUsed();
    static void ResetNumMaterialsUsed();
    static void CollectNumMaterialsUsed();
    static bool BridgeHasMoreThanNumAllowedMaterials();
};
