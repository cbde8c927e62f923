#pragma once

#include <memory>
#include <string>
#include <vector>

#include "streaming/KeloTwitchSuggestion.h"

// The viewers' suggestions for the level on screen. Functions that search the lists skip muted suggestions.
class KeloTwitchSuggestions {
  public:
    using SuggestionPtr = std::shared_ptr<KeloTwitchSuggestion>;

    // In the order of the window's rows: first unviewed suggestions, those with the most bits first, then the
    // others, newest first.
    static inline std::vector<SuggestionPtr> m_Suggestions;
    // The same order, except that the oldest comes first among suggestions with equal bits.
    static inline std::vector<SuggestionPtr> m_AutoplaySuggestions;

    static SuggestionPtr Create(std::string username, std::string ownerId, std::string fileId,
                                BridgeSaveData saveData, std::string bridgeHash, std::string layoutHash,
                                KeloTwitchSuggestionTag tag, int numBitsUsed);
    static bool SuggestionFromSameOwnerExists(const std::string& ownerId, const std::string& bridgeHash);
    static void UpdateSuggestionTimeAndBits(const std::string& ownerId, const std::string& bridgeHash,
                                            int numBitsUsed);
    // Does nothing if the suggestion is no longer in the list.
    static void UpdateSuggestionPositionInList(SuggestionPtr suggestion);
    static void Delete(SuggestionPtr suggestion);
    static void DeleteAll();
    static void RemoveOldestSuggestion();
    static void SortAutoplayList();
    static void HideSuggestionsWithOwnerId(const std::string& ownerId, bool hide);

    static int GetNumberOfUnseenNotifications();
    static int GetHighestUnviewedBitCount();  // includes muted suggestions
    // "Oldest" means the first in m_Suggestions, which need not be the earliest.
    static SuggestionPtr GetOldestSuggestion();
    static SuggestionPtr GetOldestUnViewedSuggestion();
    static SuggestionPtr GetOldestSuggestionThatHasNotPassedOrFailed();
    static SuggestionPtr GetPrevSuggestion(const SuggestionPtr& suggestion);
    static SuggestionPtr GetNextSuggestion(const SuggestionPtr& suggestion);

    static SuggestionPtr GetFirstAutoplaySuggestion();
    static SuggestionPtr GetNextAutoplayThatHasNotBeenSimulated();
    static int GetNumberOfAutoplaySuggestionsFollowing(const SuggestionPtr& suggestion);
};
