/*
 * Drops from the shared list the suggestions whose rows lie below this object, then sorts the
 * autoplay list again to match.
 */
#include "ui/streaming/slots/KeloTwitchSuggestionsParent.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "streaming/KeloTwitchSuggestions.h"
#include "ui/streaming/slots/KeloTwitchSuggestionSlot.h"

FIELDS_OF(KeloTwitchSuggestionsParent, m_LayoutHash)

void KeloTwitchSuggestionsParent::RemoveSuggestions() {
    std::erase_if(KeloTwitchSuggestions::m_Suggestions, [this](const auto& suggestion) {
        // A suggestion without a row can't belong here and stays in the list.
        return suggestion->m_Slot && suggestion->m_Slot->Object().IsBelow(Object());
    });
    KeloTwitchSuggestions::SortAutoplayList();
}
