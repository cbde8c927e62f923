#include "level/editor/SandboxUndoSelection.h"

#include <algorithm>

#include "foundation/ValueText.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxInput.h"
#include "level/editor/SandboxSelectionSet.h"

namespace {

// Support pillars have no lasting id, but undo never moves them.
std::string LastingIdOf(const SandboxItem& item) {
    return item.m_Type == SandboxItemType::SUPPORT_PILLAR ? ValueText(item.GetTransform().Position())
                                                          : item.m_UndoGuid;
}

SandboxUndoSelection::Ids IdsOf(const std::vector<engine::Ref<SandboxItem>>& items) {
    SandboxUndoSelection::Ids ids;
    for (const SandboxItem* item : items)
        if (item) ids.push_back(LastingIdOf(*item));
    std::ranges::sort(ids);
    return ids;
}

}  // namespace

void SandboxUndoSelection::Note() {
    m_BeforeEdit = SandboxSelectionSet::m_Items;
}

SandboxUndoSelection::Change SandboxUndoSelection::FinishEdit() {
    m_Chosen = m_Found = IdsOf(SandboxSelectionSet::m_Items);
    m_IsOwnChoice = false;
    return {IdsOf(m_BeforeEdit), m_Chosen};
}

SandboxUndoSelection::Ids SandboxUndoSelection::Choose(const Ids& ofStep) {
    const Ids now = IdsOf(SandboxSelectionSet::m_Items);
    if (now != m_Found) {
        m_Chosen = now;
        m_IsOwnChoice = !now.empty();
    }
    const bool isInTools = SandboxInput::EditingRampSpline() || SandboxInput::EditingCustomShape();
    return m_IsOwnChoice || isInTools ? m_Chosen : ofStep;
}

void SandboxUndoSelection::Select(const Ids& ids) {
    SandboxSelectionSet::CancelSelection();
    for (SandboxItem* item : SandboxItems::m_Items)
        if (item->Object().IsActive() && std::ranges::binary_search(ids, LastingIdOf(*item)))
            SandboxSelectionSet::SelectItem(item);
    m_Chosen = ids;
    m_Found = IdsOf(SandboxSelectionSet::m_Items);
}
