#include "level/editor/SandboxUndoSelection.h"

#include <algorithm>

#include "bridge/joints/BridgeJoint.h"
#include "foundation/ValueText.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxInput.h"
#include "level/editor/SandboxSelectionSet.h"

namespace {

// Undo creates deleted objects anew. This is the same for the old and the new one.
std::string LastingIdOf(const SandboxItem& item) {
    if (const auto* anchor = item.Object().Get<BridgeJoint>()) return anchor->m_Guid;
    // Support pillars have no lasting id, but undo never moves them.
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
    m_LeftByLastStep = IdsOf(SandboxSelectionSet::m_Items);
    return {IdsOf(m_BeforeEdit), m_LeftByLastStep};
}

bool SandboxUndoSelection::MayChange() {
    if (SandboxInput::EditingRampSpline() || SandboxInput::EditingCustomShape()) return false;
    return SandboxSelectionSet::IsEmpty() || IdsOf(SandboxSelectionSet::m_Items) == m_LeftByLastStep;
}

void SandboxUndoSelection::Select(const Ids& ids) {
    SandboxSelectionSet::CancelSelection();
    for (SandboxItem* item : SandboxItems::m_Items)
        if (item->Object().IsActive() && std::ranges::binary_search(ids, LastingIdOf(*item)))
            SandboxSelectionSet::SelectItem(item);
    m_LeftByLastStep = IdsOf(SandboxSelectionSet::m_Items);
}
