#pragma once

#include <memory>
#include <string>
#include <vector>

#include "streaming/KeloTwitchSuggestion.h"

// What the viewers have proposed for the level on screen. Searches pass over muted suggestions.
class KeloTwitchSuggestions {
  public:
    using Suggestion = std::shared_ptr<KeloTwitchSuggestion>;

    // As the rows stand: first the unviewed ones, most bits first, then the others, newest first.
    static inline std::vector<Suggestion> m_Suggestions;
    // The same, but among equal bits who came first plays first.
    static inline std::vector<Suggestion> m_AutoplaySuggestions;

    static Suggestion Create(std::string username, std::string ownerId, std::string fileId,
                             BridgeSaveData saveData, std::string bridgeHash, std::string layoutHash,
                             KeloTwitchSuggestionTag tag, int numBitsUsed);
    static bool SuggestionFromSameOwnerExists(const std::string& ownerId, const std::string& bridgeHash);
    static void UpdateSuggestionTimeAndBits(const std::string& ownerId, const std::string& bridgeHash,
                                            int numBitsUsed);
    // One that has left the list stays out of it.
    static void UpdateSuggestionPositionInList(Suggestion suggestion);
    static void Delete(Suggestion suggestion);
    static void DeleteAll();
    static void RemoveOldestSuggestion();
    static void SortAutoplayList();
    static void HideSuggestionsWithOwnerId(const std::string& hashId, bool hide);

    static int GetNumberOfUnseenNotifications();
    static int GetHighestUnviewedBitCount();  // of muted ones, too
    // "Oldest" is the first in the list.
    static Suggestion GetOldestSuggestion();
    static Suggestion GetOldestUnViewedSuggestion();
    static Suggestion GetOldestSuggestionThatHasNotPassedOrFailed();
    static Suggestion GetPrevSuggestion(const Suggestion& suggestion);
    static Suggestion GetNextSuggestion(const Suggestion& suggestion);

    static Suggestion GetFirstAutoplaySuggestion();
    static Suggestion GetNextAutoplayThatHasNotBeenSimulated();
    static int GetNumberOfAutoplaySuggestionsFollowing(const Suggestion& suggestion);
};
