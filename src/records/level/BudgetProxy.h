/*
 * Describes what a level lets the player spend and build. A new record starts with the unlimited
 * values and every switch on, so a level only has to state its restrictions.
 */
#pragma once

#include <cstdint>

#include "engine/content/Fields.h"

class RecordArchive;

// The money and the number of pieces of each material that a level allows. m_RoadBudget counts both kinds of
// road.
struct BudgetProxy {
    // An ordinary number in the saved data, not a special marker such as -1.
    static constexpr int32_t UNLIMITED_CASH_BUDGET = 10000000;
    static constexpr int32_t UNLIMITED_MATERIAL_BUDGET = 100;

    // These defaults also decide which fields a level's text leaves out.
    int32_t m_CashBudget = UNLIMITED_CASH_BUDGET;
    int32_t m_RoadBudget = UNLIMITED_MATERIAL_BUDGET;
    int32_t m_WoodBudget = UNLIMITED_MATERIAL_BUDGET;
    int32_t m_SteelBudget = UNLIMITED_MATERIAL_BUDGET;
    int32_t m_HydraulicBudget = UNLIMITED_MATERIAL_BUDGET;
    int32_t m_RopeBudget = UNLIMITED_MATERIAL_BUDGET;
    int32_t m_CableBudget = UNLIMITED_MATERIAL_BUDGET;
    int32_t m_SpringBudget = UNLIMITED_MATERIAL_BUDGET;
    int32_t m_BungieRopeBudget = UNLIMITED_MATERIAL_BUDGET;
    bool m_AllowWood = true;
    bool m_AllowSteel = true;
    bool m_AllowHydraulic = true;
    bool m_AllowRope = true;
    bool m_AllowCable = true;
    bool m_AllowSpring = true;
    bool m_AllowReinforcedRoad = true;

    // Compares all budgets and switches, so a new member takes part automatically.
    bool operator==(const BudgetProxy&) const = default;
    void SerializeBinary(RecordArchive& archive);
    FIELDS(BudgetProxy)
};
