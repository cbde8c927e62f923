#pragma once

#include <string>

#include "ui/Window.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

// Shown after the last level of a workshop campaign, with the author's win message or a default one.
class Panel_WorkshopCampaignComplete : public Window {
    FIELDS(Panel_WorkshopCampaignComplete)
    engine::Ref<engine::Label> m_CampaignNameText, m_WinMessageText;
    engine::Ref<engine::SceneObject> m_WinMessageTextParent, m_WinMessageDefaultText;
    engine::Ref<engine::Button> m_OKButton;

    void Open(const std::string& title, const std::string& winMessage);
    void Close();

    void Created() override;
    void Update() override;
};
