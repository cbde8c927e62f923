#pragma once

#include <string>

#include "ui/Window.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

// Tells that something takes a while. The player can't close it before it has told how that ended.
class Panel_Status : public Window {
    FIELDS(Panel_Status)
    engine::Ref<engine::Label> m_Text;
    engine::Ref<engine::Button> m_OK;
    engine::Ref<engine::SceneObject> m_WaitingAnimation;

    void Open(const std::string& text);
    void Complete(const std::string& text);  // a closed one stays closed
    void Close();

    void Created() override;
    void Update() override;

  private:
    void Show(const std::string& text, bool isWaiting);
};
