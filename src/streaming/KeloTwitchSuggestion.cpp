/*
 * Answers what a suggestion's row and label need, using the ban list and the bits spent.
 */
#include "streaming/KeloTwitchSuggestion.h"

#include "engine/text/TextMarkup.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchBans.h"
#include "ui/streaming/slots/KeloTwitchSuggestionSlot.h"

bool KeloTwitchSuggestion::IsOwnerMuted() const {
    // Asks the ban list rather than the suggestion's own m_Muted, so it holds even before that
    // flag is set.
    const auto ban = KeloTwitchBans::GetBanForOwnerId(m_OwnerId);
    return ban && ban->m_Muted;
}

std::string KeloTwitchSuggestion::GetDisplayNameWithBits() const {
    const std::string name = engine::EscapeMarkup(m_Username);
    return m_NumBitsUsed > 0 ? KeloTwitch::GetBitsString(m_NumBitsUsed) + " " + name : name;
}

void KeloTwitchSuggestion::UpdateSlotDisplay() const {
    if (m_Slot) m_Slot->ShowNameAndTime();
}
