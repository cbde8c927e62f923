/*
 * Keeps the viewers' suggestions in two lists that share the same objects. m_Suggestions has the
 * order of the window's rows: an entry is placed among the unviewed ones by bits, or among the
 * viewed ones by time. m_AutoplaySuggestions is derived from it, so each change to the first list
 * must be followed by SortAutoplayList. Muting hides entries but leaves them in both lists, and
 * the searches through FirstUnmuted step over them.
 */
#include "streaming/KeloTwitchSuggestions.h"

#include <algorithm>
#include <ranges>

#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "foundation/utils/Utils.h"
#include "ui/GameUI.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "ui/streaming/Panel_KeloTwitchMain_Suggestions.h"
#include "ui/streaming/slots/KeloTwitchSuggestionSlot.h"

using SuggestionPtr = KeloTwitchSuggestions::SuggestionPtr;

namespace {

Panel_KeloTwitchMain_Suggestions& SuggestionsTab() {
    return *GameUI::m_Instance->m_KeloTwitchMain->m_SuggestionsPanel;
}

bool IsAnySuggestion(const SuggestionPtr&) {
    return true;
}

bool IsUnviewed(const SuggestionPtr& suggestion) {
    return !suggestion->HasBeenViewed();
}

// One that was simulated but has neither passed nor failed still counts as undecided.
bool IsUndecided(const SuggestionPtr& suggestion) {
    return !suggestion->HasPassedOrFailed();
}

template <class List, class Test>
SuggestionPtr FirstUnmuted(const List& list, Test test) {
    for (const SuggestionPtr& suggestion : list)
        if (!suggestion->m_Muted && test(suggestion)) return suggestion;
    return nullptr;
}

template <class List, class Test>
int CountUnmuted(const List& list, Test test) {
    int count = 0;
    for (const SuggestionPtr& suggestion : list) count += !suggestion->m_Muted && test(suggestion);
    return count;
}

// The rest of the list after `suggestion`. Empty if the suggestion isn't in the list.
template <class Iterator>
std::ranges::subrange<Iterator> Following(Iterator begin, Iterator end, const SuggestionPtr& suggestion) {
    const Iterator position = std::find(begin, end, suggestion);
    // The end can't be advanced, so it needs a case of its own.
    return {position == end ? end : std::next(position), end};
}

// Owner and hash must both match, so the same bridge from two viewers stays two suggestions.
SuggestionPtr FindSameBridge(const std::string& ownerId, const std::string& bridgeHash) {
    for (const SuggestionPtr& suggestion : KeloTwitchSuggestions::m_Suggestions)
        if (suggestion->m_OwnerId == ownerId && Utils::MD5HashesMatch(suggestion->m_BridgeHash, bridgeHash))
            return suggestion;
    return nullptr;
}

// Finds where `suggestion` belongs in the list. A run changes a suggestion's status but not its position, so
// the list may not be fully sorted and a binary search would fail.
std::vector<SuggestionPtr>::iterator FindInsertPosition(const KeloTwitchSuggestion& suggestion,
                                                        std::vector<SuggestionPtr>& list) {
    // A viewed one goes before the first viewed one that isn't newer. With times 90 and 70 in the
    // list, 80 goes between them, while 60 finds no place and goes to the end.
    if (suggestion.HasBeenViewed())
        return std::ranges::find_if(list, [&](const SuggestionPtr& other) {
            return other->HasBeenViewed() && other->m_DateTime <= suggestion.m_DateTime;
        });
    // Equal bits match too, so the later arrival comes first. With unviewed entries of 100, 50 and
    // 0 bits, a new one with 50 gets index 1.
    const auto withFewerBits = std::ranges::find_if(list, [&](const SuggestionPtr& other) {
        return IsUnviewed(other) && other->m_NumBitsUsed <= suggestion.m_NumBitsUsed;
    });
    // If every unviewed entry has more bits, the place is right before the first viewed one, or
    // the end if there is none.
    return withFewerBits != list.end() ? withFewerBits : std::ranges::find_if_not(list, IsUnviewed);
}

}  // namespace

SuggestionPtr KeloTwitchSuggestions::Create(std::string username, std::string ownerId, std::string fileId,
                                            BridgeSaveData saveData, std::string bridgeHash,
                                            std::string layoutHash, KeloTwitchSuggestionTag tag,
                                            int numBitsUsed) {
    const auto suggestion = std::make_shared<KeloTwitchSuggestion>();
    suggestion->m_Username = std::move(username);
    suggestion->m_OwnerId = std::move(ownerId);
    suggestion->m_FileId = std::move(fileId);
    suggestion->m_BridgeSaveData = std::move(saveData);
    suggestion->m_BridgeHash = std::move(bridgeHash);
    suggestion->m_LayoutHash = std::move(layoutHash);
    suggestion->m_Tag = tag;
    suggestion->m_NumBitsUsed = numBitsUsed;
    suggestion->m_DateTime = engine::Time::LocalTicks();
    suggestion->m_Slot = SuggestionsTab().AddSuggestion(suggestion);
    // It must be in the list before it is positioned, because UpdateSuggestionPositionInList
    // ignores a suggestion that it can't find there.
    m_Suggestions.push_back(suggestion);
    UpdateSuggestionPositionInList(suggestion);
    return suggestion;
}

bool KeloTwitchSuggestions::SuggestionFromSameOwnerExists(const std::string& ownerId,
                                                          const std::string& bridgeHash) {
    return FindSameBridge(ownerId, bridgeHash) != nullptr;
}

void KeloTwitchSuggestions::UpdateSuggestionTimeAndBits(const std::string& ownerId,
                                                        const std::string& bridgeHash, int numBitsUsed) {
    const SuggestionPtr suggestion = FindSameBridge(ownerId, bridgeHash);
    if (!suggestion) return;
    // Bits aren't added up, the highest amount counts. After 50, a repeat with 80 sets 80 and
    // makes the suggestion unviewed again, while a repeat with 30 only renews its time and place.
    if (suggestion->m_NumBitsUsed < numBitsUsed) {
        suggestion->SetStatus(KeloTwitchSuggestionStatus::UNVIEWED);
        suggestion->m_NumBitsUsed = numBitsUsed;
    }
    suggestion->m_DateTime = engine::Time::LocalTicks();
    suggestion->UpdateSlotDisplay();
    // The place depends on status, bits and time, so all three are set before this.
    UpdateSuggestionPositionInList(suggestion);
}

// Takes the pointer by value, because a reference into m_Suggestions would point to another entry
// once std::erase has shifted the elements. The suggestion is taken out before its new place is
// sought, so it isn't compared with itself. One that was already deleted isn't put back.
void KeloTwitchSuggestions::UpdateSuggestionPositionInList(SuggestionPtr suggestion) {
    if (std::erase(m_Suggestions, suggestion) == 0) return;
    const auto position = m_Suggestions.insert(FindInsertPosition(*suggestion, m_Suggestions), suggestion);
    // The row gets the same index as the entry. Muted entries count as well, since their rows are
    // only deactivated.
    if (suggestion->m_Slot)
        suggestion->m_Slot->Object().SetSiblingIndex(static_cast<size_t>(position - m_Suggestions.begin()));
    SortAutoplayList();
}

void KeloTwitchSuggestions::Delete(SuggestionPtr suggestion) {
    SuggestionsTab().RemoveSuggestion(suggestion->m_Slot.Get());
    std::erase(m_Suggestions, suggestion);
    SortAutoplayList();
}

void KeloTwitchSuggestions::DeleteAll() {
    // The list is already empty while the rows are removed, and the vector taken out of it keeps
    // the suggestions alive until the loop ends.
    for (const SuggestionPtr& suggestion : std::exchange(m_Suggestions, {}))
        SuggestionsTab().RemoveSuggestion(suggestion->m_Slot.Get());
    SortAutoplayList();
}

void KeloTwitchSuggestions::RemoveOldestSuggestion() {
    if (const SuggestionPtr oldest = GetOldestSuggestion()) Delete(oldest);
}

// Reverses each run of neighbours with equal bits, which turns latest first into earliest first
// within it. If A and B have 50 bits and C and D have 0, then A, B, C, D becomes B, A, D, C. A run
// contains at least its first element, so the loop always advances.
void KeloTwitchSuggestions::SortAutoplayList() {
    m_AutoplaySuggestions = m_Suggestions;
    const auto end = m_AutoplaySuggestions.end();
    for (auto group = m_AutoplaySuggestions.begin(); group != end;) {
        const int bits = (*group)->m_NumBitsUsed;
        const auto nextGroup = std::find_if(
            group, end, [&](const SuggestionPtr& other) { return other->m_NumBitsUsed != bits; });
        std::reverse(group, nextGroup);
        group = nextGroup;
    }
}

void KeloTwitchSuggestions::HideSuggestionsWithOwnerId(const std::string& ownerId, bool hide) {
    for (const SuggestionPtr& suggestion : m_Suggestions) {
        if (suggestion->m_OwnerId != ownerId) continue;
        // The autoplay list holds the same objects, so it sees the flag without being sorted
        // again.
        suggestion->m_Muted = hide;
        if (suggestion->m_Slot) suggestion->m_Slot->Object().SetActive(!hide);
    }
}

int KeloTwitchSuggestions::GetNumberOfUnseenNotifications() {
    return CountUnmuted(m_Suggestions, IsUnviewed);
}

int KeloTwitchSuggestions::GetHighestUnviewedBitCount() {
    int highest = 0;
    for (const SuggestionPtr& suggestion : m_Suggestions)
        if (IsUnviewed(suggestion)) highest = std::max(highest, suggestion->m_NumBitsUsed);
    return highest;
}

SuggestionPtr KeloTwitchSuggestions::GetOldestSuggestion() {
    return FirstUnmuted(m_Suggestions, IsAnySuggestion);
}

SuggestionPtr KeloTwitchSuggestions::GetOldestUnViewedSuggestion() {
    return FirstUnmuted(m_Suggestions, IsUnviewed);
}

SuggestionPtr KeloTwitchSuggestions::GetOldestSuggestionThatHasNotPassedOrFailed() {
    return FirstUnmuted(m_Suggestions, IsUndecided);
}

// Walks towards the start of the list and passes over muted entries. There is no wrapping round:
// before the first entry, or for a suggestion that isn't listed, the result is null.
SuggestionPtr KeloTwitchSuggestions::GetPrevSuggestion(const SuggestionPtr& suggestion) {
    return FirstUnmuted(Following(m_Suggestions.rbegin(), m_Suggestions.rend(), suggestion), IsAnySuggestion);
}

SuggestionPtr KeloTwitchSuggestions::GetNextSuggestion(const SuggestionPtr& suggestion) {
    return FirstUnmuted(Following(m_Suggestions.begin(), m_Suggestions.end(), suggestion), IsAnySuggestion);
}

SuggestionPtr KeloTwitchSuggestions::GetFirstAutoplaySuggestion() {
    return FirstUnmuted(m_AutoplaySuggestions, IsUnviewed);
}

// Searches from the start each time, not from the suggestion played last, so a late arrival with
// more bits can go ahead of those still waiting. Viewed ones qualify too, as long as they weren't
// simulated.
SuggestionPtr KeloTwitchSuggestions::GetNextAutoplayThatHasNotBeenSimulated() {
    return FirstUnmuted(m_AutoplaySuggestions,
                        [](const SuggestionPtr& suggestion) { return !suggestion->HasBeenSimulated(); });
}

// If B is viewed, C has failed and D is unviewed, the count following A in the order A, B, C, D is
// 2. It is 0 for a suggestion that isn't in the list.
int KeloTwitchSuggestions::GetNumberOfAutoplaySuggestionsFollowing(const SuggestionPtr& suggestion) {
    return CountUnmuted(Following(m_AutoplaySuggestions.begin(), m_AutoplaySuggestions.end(), suggestion),
                        IsUndecided);
}
