/*
 * Lists the suggestions for the current level and stores the rows of levels that were left.
 * MoveAllSuggestionsToBackUp moves the rows themselves under a parent marked with the level's
 * hash, and RestoreSuggestionsFromBackUp moves them back and enters their suggestions in
 * KeloTwitchSuggestions::m_Suggestions again. The list must still hold the old level's rows when
 * they are backed up, because the hash is taken from them.
 */
#include "ui/streaming/Panel_KeloTwitchMain_Suggestions.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "foundation/Localize.h"
#include "streaming/KeloTwitchSuggestions.h"
#include "ui/PanelHelpers.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/streaming/slots/KeloTwitchSuggestionSlot.h"
#include "ui/streaming/slots/KeloTwitchSuggestionsParent.h"

using engine::SceneObject;

namespace {

// SetParent appends a row at the end, so the rows arrive in reverse order. Moving them back restores their
// order.
void MoveRows(const SceneObject& from, SceneObject& to) {
    while (!from.Children().empty()) from.Children().back()->SetParent(&to, SceneObject::KeepPose::InParent);
}

// The result refers to the pointer inside the slot, so it is valid only as long as the row exists.
const std::shared_ptr<KeloTwitchSuggestion>& SuggestionOfRow(const SceneObject& row) {
    return row.Get<KeloTwitchSuggestionSlot>()->m_Suggestion;
}

// Hides the row of a muted viewer instead of discarding it, so that a later call can show it again
// once the ban is gone.
void UpdateMuted(SceneObject& row) {
    KeloTwitchSuggestion& suggestion = *SuggestionOfRow(row);
    suggestion.m_Muted = suggestion.IsOwnerMuted();
    row.SetActive(!suggestion.m_Muted);
}

}  // namespace

FIELDS_OF_DERIVED(Panel_KeloTwitchMain_Suggestions, KeloTwitchListTab, m_RemoveAllButton,
                  m_BackedUpSuggestions, m_SuggestionsParentPrefab)

void Panel_KeloTwitchMain_Suggestions::Created() {
    Connect(*m_RemoveAllButton, this, &Panel_KeloTwitchMain_Suggestions::OnRemoveAll);
}

void Panel_KeloTwitchMain_Suggestions::Update() {
    KeloTwitchListTab::Update();
    m_RemoveAllButton->m_IsInteractable = !List().Children().empty();
}

KeloTwitchSuggestionSlot* Panel_KeloTwitchMain_Suggestions::AddSuggestion(
    const std::shared_ptr<KeloTwitchSuggestion>& suggestion) {
    auto& slot = AddSlotOnTop<KeloTwitchSuggestionSlot>();
    slot.Object().name = m_SlotPrefab->name + "_" + suggestion->m_Username;
    slot.Init(suggestion);
    // This must follow Init, since it reads the suggestion from the slot.
    UpdateMuted(slot.Object());
    return &slot;
}

void Panel_KeloTwitchMain_Suggestions::RemoveSuggestion(KeloTwitchSuggestionSlot* slot) {
    if (!slot) return engine::LogWarning("Trying to remove a null KeloTwitchSuggestionSlot");
    Discard(slot->Object());
}

void Panel_KeloTwitchMain_Suggestions::OnRemoveAll() {
    PopUpMessage::AskBeforeLoss(Localize::Get("CONFIRM_REMOVE_ALL_SUGGESTIONS"),
                                KeloTwitchSuggestions::DeleteAll);
}

// All listed suggestions were made for the same level, so the first one names it.
void Panel_KeloTwitchMain_Suggestions::MoveAllSuggestionsToBackUp() {
    // Without rows there is no hash to read, and an empty parent would push a stored level out for
    // nothing.
    if (List().Children().empty()) return;
    const std::string layoutHash = SuggestionOfRow(*List().Children().front())->m_LayoutHash;
    KeloTwitchSuggestionsParent* parent = FindExistingSuggestionsParent(layoutHash);
    if (!parent) parent = CreateSuggestionsParent(layoutHash);
    MoveRows(List(), parent->Object());
    parent->RemoveSuggestions();
    const std::vector<SceneObject*>& parents = m_BackedUpSuggestions->Children();
    // One discard is enough, as a call adds at most one parent. With a limit of 2, leaving a third
    // level makes three parents and the oldest goes. A level that already has a parent reuses it,
    // so the number stays the same.
    if (parents.size() > NUM_LEVELS_TO_BACKUP) Discard(*parents.front());
}

// The emptied parent stays, so that its level keeps its place in the order of the stored ones.
void Panel_KeloTwitchMain_Suggestions::RestoreSuggestionsFromBackUp(const std::string& layoutHash) {
    const KeloTwitchSuggestionsParent* parent = FindExistingSuggestionsParent(layoutHash);
    if (!parent) return;
    MoveRows(parent->Object(), List());
    auto& listed = KeloTwitchSuggestions::m_Suggestions;
    for (SceneObject* row : List().Children()) {
        UpdateMuted(*row);  // stored rows don't follow changes of the bans
        const auto& suggestion = SuggestionOfRow(*row);
        // The loop covers all rows of the tab, not just the restored ones, so some suggestions may
        // be listed already. They are compared by pointer, and none is entered twice.
        if (std::ranges::find(listed, suggestion) == listed.end()) listed.push_back(suggestion);
    }
    // The restored suggestions were appended at the end, so the order has to be set anew once all
    // are in.
    KeloTwitchSuggestions::SortAutoplayList();
}

KeloTwitchSuggestionsParent* Panel_KeloTwitchMain_Suggestions::FindExistingSuggestionsParent(
    const std::string& layoutHash) const {
    // Each child must have a KeloTwitchSuggestionsParent, because the result of Get is used
    // without a check. CreateSuggestionsParent is what adds children here.
    for (const SceneObject* child : m_BackedUpSuggestions->Children())
        if (auto* parent = child->Get<KeloTwitchSuggestionsParent>(); parent->m_LayoutHash == layoutHash)
            return parent;
    return nullptr;
}

KeloTwitchSuggestionsParent* Panel_KeloTwitchMain_Suggestions::CreateSuggestionsParent(
    const std::string& layoutHash) const {
    SceneObject& object = SceneObject::Copy(*m_SuggestionsParentPrefab, m_BackedUpSuggestions);
    object.name += "_" + layoutHash;
    auto* parent = object.Get<KeloTwitchSuggestionsParent>();
    // Later searches compare this field. The hash in the object's name plays no part in them.
    parent->m_LayoutHash = layoutHash;
    return parent;
}
