#pragma once

#include <string>

#include "ui/Window.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

// The window that is shown while something takes time, such as a download. The player can close it only after
// Complete has shown the result.
class Panel_Status : public Window {
    FIELDS(Panel_Status)
    engine::Ref<engine::Label> m_Text;
    engine::Ref<engine::Button> m_OK;
    engine::Ref<engine::SceneObject> m_WaitingAnimation;

    void Open(const std::string& text);
    void Complete(const std::string& text);  // doesn't open a closed window
    void Close();

    void Created() override;
    void Update() override;

  private:
    void Show(const std::string& text, bool isWaiting);
};
