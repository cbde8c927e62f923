#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/math/Color.h"
#include "foundation/ScopedState.h"
#include "records/bridge/BridgeMaterialType.h"
#include "records/level/BudgetProxy.h"

class BridgeEdge;

// The level's limits on money and materials, and what the bridge uses of them. The cash budget is a soft
// limit: players may spend up to twice as much (GetHardBudgetLimit) and still pass the level, only not "under
// budget".
class Budget {
  public:
    static constexpr int32_t MIN_CASH_BUDGET = 0;
    static constexpr int32_t MAX_CASH_BUDGET = 9999999;
    static constexpr int32_t UNLIMITED_CASH_BUDGET = MAX_CASH_BUDGET + 1;
    static constexpr int32_t MAX_MATERIAL_BUDGET = 99;
    static constexpr int32_t UNLIMITED_MATERIAL_BUDGET = MAX_MATERIAL_BUDGET + 1;
    static constexpr int32_t MIN_ROAD_BUDGET = 0;
    static constexpr float m_SoftBudgetMultiplier = 2.0f;

    static inline LevelScoped<float> m_BridgeCost{0.0f};
    static inline LevelScoped<int32_t> m_CashBudget{UNLIMITED_CASH_BUDGET};
    // For each material the number of pieces that the level allows, and how many are left: negative if the
    // bridge uses more. Road and reinforced road share one count.
    static inline LevelScoped<int32_t> m_RoadBudget{UNLIMITED_MATERIAL_BUDGET},
        m_RoadLeft{UNLIMITED_MATERIAL_BUDGET};
    static inline LevelScoped<int32_t> m_WoodBudget{UNLIMITED_MATERIAL_BUDGET},
        m_WoodLeft{UNLIMITED_MATERIAL_BUDGET};
    static inline LevelScoped<int32_t> m_SteelBudget{UNLIMITED_MATERIAL_BUDGET},
        m_SteelLeft{UNLIMITED_MATERIAL_BUDGET};
    static inline LevelScoped<int32_t> m_HydraulicBudget{UNLIMITED_MATERIAL_BUDGET},
        m_HydraulicLeft{UNLIMITED_MATERIAL_BUDGET};
    static inline LevelScoped<int32_t> m_RopeBudget{UNLIMITED_MATERIAL_BUDGET},
        m_RopeLeft{UNLIMITED_MATERIAL_BUDGET};
    static inline LevelScoped<int32_t> m_CableBudget{UNLIMITED_MATERIAL_BUDGET},
        m_CableLeft{UNLIMITED_MATERIAL_BUDGET};
    static inline LevelScoped<int32_t> m_BungieRopeBudget{UNLIMITED_MATERIAL_BUDGET},
        m_BungieRopeLeft{UNLIMITED_MATERIAL_BUDGET};
    static inline LevelScoped<int32_t> m_SpringBudget{UNLIMITED_MATERIAL_BUDGET},
        m_SpringLeft{UNLIMITED_MATERIAL_BUDGET};
    static inline LevelScoped<bool> m_AllowWood{true}, m_AllowSteel{true}, m_AllowHydraulic{true},
        m_AllowRope{true};
    static inline LevelScoped<bool> m_AllowCable{true}, m_AllowSpring{true}, m_AllowReinforcedRoad{true};
    // Whether the limits on money and materials are switched off at the moment.
    static inline LevelScoped<bool> m_UsingForcedUnlimitedBudget{false};
    static inline LevelScoped<bool> m_UsingForcedUnlimitedMaterial{false};

    static void Init();
    static void UpdateManual();
    static void UpdateBridgeCost();  // does nothing during a run, in which pieces break off
    static float CalculateBridgeCost();
    static void UpdateRemainingMaterials();
    static void AdjustBudgetForAddedEdge(const BridgeEdge& edge);
    static void AdjustBudgetForRemovedEdge(const BridgeEdge& edge);

    static bool CanAffordEdge(float length, BridgeMaterialType type);
    // Whether a bridge of this price is within the hard limit.
    static bool CanAfford(float bridgeCost);
    static bool CanAffordToBuild() { return CanAfford(m_BridgeCost); }
    static int32_t GetHardBudgetLimit();
    static int32_t GetMaterialLeft(BridgeMaterialType type);
    static bool HasMaterialLeft(BridgeMaterialType type);
    static bool ShareLimit(BridgeMaterialType a, BridgeMaterialType b);
    static bool HasZeroBudget(BridgeMaterialType type);
    static BridgeMaterialType GetFirstNegativeMaterial();
    static engine::Color GetBridgeCostTextColor();
    static int32_t GetPercentagePointsOverBudget();

    static BudgetProxy Serialize();  // the level's own limits, even while they are switched off
    static void Deserialize(const BudgetProxy* proxy);
    // For a loaded bridge that was saved while limits were switched off (the arguments): switches them off
    // again, but only if the bridge exceeds them.
    static void MaybeApplyForcedBudgets(bool unlimitedBudget, bool unlimitedMaterial);
    // Call when the bridge has changed: restores the limits that MaybeApplyForcedBudgets has switched off, if
    // the bridge now keeps them.
    static void MaybeRemoveForcedBudgets();
    // Applies the level's own limits, then switches off those that the player has chosen to play without. The
    // level editor always shows the level's own limits.
    static void ApplyLevelLimits();
    static void ApplyForceUnlimitedBudget();
    static void ApplyForceUnlimitedMaterial();
    static std::string BuildDisplayListOfResources();

  private:
    // The level's own limits while some of them are switched off, otherwise empty.
    static inline LevelScoped<std::optional<BudgetProxy>> m_LevelLimits{};
};
