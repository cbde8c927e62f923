/*
 * Remembers selections as sorted lists of ids, so that the items can be found and selected again
 * after an undo or redo. FinishEdit and Sync copy the live selection, GetIdsToSelect chooses
 * between the player's own selection and that of the step, and Select applies the choice.
 */
#include "level/editor/SandboxUndoSelection.h"

#include <algorithm>

#include "foundation/ValueText.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxInput.h"
#include "level/editor/SandboxSelectionSet.h"

namespace {

// Support pillars have no id that lasts, but undo never moves them.
std::string StableIdOf(const SandboxItem& item) {
    return item.m_Type == SandboxItemType::SUPPORT_PILLAR ? ValueText(item.GetTransform().Position())
                                                          : item.m_UndoGuid;
}

SandboxUndoSelection::Ids IdsOf(const std::vector<engine::Ref<SandboxItem>>& items) {
    SandboxUndoSelection::Ids ids;
    for (const SandboxItem* item : items)
        if (item) ids.push_back(StableIdOf(*item));
    // Select looks the ids up with a binary search, which needs them sorted.
    std::ranges::sort(ids);
    return ids;
}

}  // namespace

void SandboxUndoSelection::FinishEdit() {
    // Has to come first: m_Items still holds the selection from before the edit here, and the next
    // line overwrites it.
    m_BeforeStep = IdsOf(m_Items);
    m_Items = SandboxSelectionSet::m_Items;
    m_AfterStep = IdsOf(m_Items);
    m_PlayerSelection.clear();
}

void SandboxUndoSelection::Sync() {
    if (m_Items == SandboxSelectionSet::m_Items) return;
    m_Items = SandboxSelectionSet::m_Items;
    m_PlayerSelection = IdsOf(m_Items);
}

SandboxUndoSelection::Ids SandboxUndoSelection::GetIdsToSelect(const Ids& ofStep) const {
    if (!m_PlayerSelection.empty()) return m_PlayerSelection;
    const bool isInTools = SandboxInput::EditingRampSpline() || SandboxInput::EditingCustomShape();
    return isInTools ? IdsOf(m_Items) : ofStep;
}

void SandboxUndoSelection::Select(const Ids& chosen, const SandboxUndoSelection& last) {
    SandboxSelectionSet::CancelSelection();
    for (SandboxItem* item : SandboxItems::m_Items)
        if (item->Object().IsActive() && std::ranges::binary_search(chosen, StableIdOf(*item)))
            SandboxSelectionSet::SelectItem(item);
    // Keeps the next Sync from taking this result for a choice of the player.
    m_Items = SandboxSelectionSet::m_Items;
    // Keeps ids that found no item now, so a later step can select them again.
    m_PlayerSelection = last.m_PlayerSelection;
}
