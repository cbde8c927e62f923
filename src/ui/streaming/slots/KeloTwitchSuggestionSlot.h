#pragma once

#include <memory>
#include <string>

#include "engine/scene/Component.h"
#include "streaming/KeloTwitchSuggestion.h"

namespace engine {
class Button;
class Image;
class Label;
struct Picture;
}  // namespace engine

// The row of one suggestion. When the streamer leaves the level, the row is stored for his return, and is
// then the only owner of its suggestion.
class KeloTwitchSuggestionSlot : public engine::Component {
    FIELDS(KeloTwitchSuggestionSlot)
    engine::Ref<engine::Button> m_Button;
    engine::Ref<engine::Label> m_Name;  // uses markup for the bits
    engine::Ref<engine::Label> m_NameSystemFont;
    engine::Ref<engine::Label> m_Time;
    engine::Ref<engine::Image> m_StatusIcon;  // both icons have a ToolTipText beside them
    engine::Ref<engine::Image> m_TagIcon;
    std::shared_ptr<const engine::Picture> m_ViewedSprite;
    std::shared_ptr<const engine::Picture> m_FailedSprite;
    std::shared_ptr<const engine::Picture> m_PassedSprite;
    std::shared_ptr<const engine::Picture> m_NewDesignSprite;
    std::shared_ptr<const engine::Picture> m_CorrectionSprite;
    std::shared_ptr<const engine::Picture> m_FunSprite;
    std::shared_ptr<KeloTwitchSuggestion> m_Suggestion;

    void Init(std::shared_ptr<KeloTwitchSuggestion> suggestion);
    void ShowNameAndTime();
    static std::string ElapsedTimeFormatted(int64_t createDateTime);

    void Created() override;
    void Update() override;

  private:
    static constexpr float REFRESH_SECONDS = 5.0f;

    void OnButton();
    void SetStatusIconSprite(KeloTwitchSuggestionStatus status);
    void SetTagIconSprite(KeloTwitchSuggestionTag tag);

    float m_NextRefreshTime = 0.0f;
    KeloTwitchSuggestionStatus m_ShownStatus = KeloTwitchSuggestionStatus::UNVIEWED;
};
