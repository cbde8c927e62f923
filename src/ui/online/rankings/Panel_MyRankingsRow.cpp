/*
 * Keeps a row's slots as a pool that ShowSlots grows but doesn't shrink: with 16 slots, a count of
 * 10 leaves the last 6 inactive for reuse.
 */
#include "ui/online/rankings/Panel_MyRankingsRow.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "ui/online/rankings/RankSlot.h"

FIELDS_OF(Panel_MyRankingsRow, m_Header, m_SlotPrefab)

void Panel_MyRankingsRow::ShowSlots(size_t count) {
    while (m_Slots.size() < count)
        m_Slots.emplace_back(engine::SceneObject::Copy(*m_SlotPrefab, &Object()).Get<RankSlot>());
    for (size_t i = 0; i < m_Slots.size(); i++) m_Slots[i]->Object().SetActive(i < count);
}
