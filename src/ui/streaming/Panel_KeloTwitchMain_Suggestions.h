#pragma once

#include <memory>
#include <string>

#include "ui/streaming/KeloTwitchListTab.h"

namespace engine {
class Button;
}
class KeloTwitchSuggestionSlot;
class KeloTwitchSuggestionsParent;
struct KeloTwitchSuggestion;

// The tab that lists the viewers' suggestions. The rows of the levels that were left last are stored, in case
// the streamer returns to one of them.
class Panel_KeloTwitchMain_Suggestions : public KeloTwitchListTab {
    FIELDS(Panel_KeloTwitchMain_Suggestions)
    static constexpr size_t NUM_LEVELS_TO_BACKUP = 2;

    engine::Ref<engine::Button> m_RemoveAllButton;
    // One parent for each stored level, the oldest first.
    engine::Ref<engine::SceneObject> m_BackedUpSuggestions;
    engine::Ref<engine::SceneObject> m_SuggestionsParentPrefab;

    KeloTwitchSuggestionSlot* AddSuggestion(const std::shared_ptr<KeloTwitchSuggestion>& suggestion);
    void RemoveSuggestion(KeloTwitchSuggestionSlot* slot);
    void MoveAllSuggestionsToBackUp();
    void RestoreSuggestionsFromBackUp(const std::string& layoutHash);

    void Created() override;
    void Update() override;

  private:
    void OnRemoveAll();
    KeloTwitchSuggestionsParent* FindExistingSuggestionsParent(const std::string& layoutHash) const;
    KeloTwitchSuggestionsParent* CreateSuggestionsParent(const std::string& layoutHash) const;
};
