#pragma once

#include <memory>

#include "ui/streaming/FloatingWindow.h"

namespace engine {
class Button;
class Label;
}  // namespace engine
struct KeloTwitchSuggestion;

// Shows who has made the viewer's bridge that is running, with a button that mutes (bans) that viewer.
class Panel_KeloTwitchAuthor : public FloatingWindow {
    FIELDS(Panel_KeloTwitchAuthor)
    engine::Ref<engine::Label> m_Author, m_AuthorSystemFont;
    engine::Ref<engine::Button> m_MuteButton;

    void SetCurrentSuggestion(std::shared_ptr<KeloTwitchSuggestion> suggestion);
    // Only in the campaign, whereas KeloTwitchAutoPlay::CanAdvanceToNextLevel also knows workshop campaigns.
    // No button asks this at present.
    static bool CanAdvanceToNextLevel();

    void Created() override;
    void Enabled() override;
    void Update() override;
    void Disabled() override;

  private:
    void ShowAuthor() const;
    void OnBanPlayer();

    std::shared_ptr<KeloTwitchSuggestion> m_CurrentSuggestion;
};
