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

void SandboxUndoSelection::FinishEdit() {
    m_BeforeStep = IdsOf(m_Items);
    m_Items = SandboxSelectionSet::m_Items;
    m_AfterStep = IdsOf(m_Items);
    m_OwnChoice.clear();
}

void SandboxUndoSelection::Note() {
    if (m_Items == SandboxSelectionSet::m_Items) return;
    m_Items = SandboxSelectionSet::m_Items;
    m_OwnChoice = IdsOf(m_Items);
}

SandboxUndoSelection::Ids SandboxUndoSelection::Choose(const Ids& ofStep) const {
    if (!m_OwnChoice.empty()) return m_OwnChoice;
    const bool isInTools = SandboxInput::EditingRampSpline() || SandboxInput::EditingCustomShape();
    return isInTools ? IdsOf(m_Items) : ofStep;
}

void SandboxUndoSelection::Select(const Ids& chosen, const SandboxUndoSelection& last) {
    SandboxSelectionSet::CancelSelection();
    for (SandboxItem* item : SandboxItems::m_Items)
        if (item->Object().IsActive() && std::ranges::binary_search(chosen, LastingIdOf(*item)))
            SandboxSelectionSet::SelectItem(item);
    m_Items = SandboxSelectionSet::m_Items;
    m_OwnChoice = last.m_OwnChoice;
}
