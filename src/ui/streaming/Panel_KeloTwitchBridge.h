#pragma once

#include <memory>
#include <string>

#include "ui/Window.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine
struct KeloTwitchSuggestion;

// Shows one viewer's bridge (a suggestion) at a time. The streamer can load it, skip it, which leaves it in
// the list, or discard it. He can also mute the viewer, which the code calls a ban.
class Panel_KeloTwitchBridge : public Window {
    FIELDS(Panel_KeloTwitchBridge)
    using SuggestionPtr = std::shared_ptr<KeloTwitchSuggestion>;

    engine::Ref<engine::Label> m_UserName, m_UserNameSystemFont;
    engine::Ref<engine::Label> m_BridgeCostText;
    engine::Ref<engine::Image> m_BuildPreviewImage;
    engine::Ref<engine::Button> m_NextSuggestion, m_PrevSuggestion, m_LoadBridgeButton,
        m_SkipSuggestionButton, m_DiscardSuggestionButton, m_MuteButton, m_CloseButton;
    SuggestionPtr m_Suggestion;

    // Doesn't open the window yet, because drawing the picture takes a few frames.
    void ViewSuggestion(SuggestionPtr suggestion);
    // Saves the streamer's own bridge in the history (KeloTwitchAutoSaves), before a suggestion replaces it.
    void MaybeAutoSaveCurrentBridge();
    void Close();

    void Created() override;
    void Opened() override;
    void Update() override;
    void Closed() override;

  private:
    void UpdateButtons() const;
    void StepTo(SuggestionPtr neighbour, const std::string& sound);
    void ViewNextOrClose(SuggestionPtr next);  // closes the window if `next` is null

    void OnNextSuggestion();
    void OnPrevSuggestion();
    void OnLoadBridge();
    void OnSkipSuggestion();
    void OnDiscardSuggestion();
    void OnBanPlayer();
};
