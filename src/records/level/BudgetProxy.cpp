/*
 * Stores a level's budgets and material switches.
 */
#include "records/level/BudgetProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

// The numbers come first, then the switches, with no version checks. Inserting or reordering a
// field would shift everything after it in existing levels. Reinforced road has a switch but no
// number of its own.
void BudgetProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_CashBudget, m_RoadBudget, m_WoodBudget, m_SteelBudget, m_HydraulicBudget, m_RopeBudget,
            m_CableBudget, m_SpringBudget, m_BungieRopeBudget);
    archive(m_AllowWood, m_AllowSteel, m_AllowHydraulic, m_AllowRope, m_AllowCable, m_AllowSpring,
            m_AllowReinforcedRoad);
}

FIELDS_OF(BudgetProxy, m_CashBudget, m_RoadBudget, m_WoodBudget, m_SteelBudget, m_HydraulicBudget,
          m_RopeBudget, m_CableBudget, m_SpringBudget, m_BungieRopeBudget, m_AllowWood, m_AllowSteel,
          m_AllowHydraulic, m_AllowRope, m_AllowCable, m_AllowSpring, m_AllowReinforcedRoad)
