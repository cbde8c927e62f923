#pragma once

#include <functional>
#include <string>

#include "ui/menus/MenuWindow.h"

namespace engine {
class Label;
}

// Shows the progress of sharing a replay, and in the end where its video was saved.
class Panel_ShareReplayStatus : public MenuWindow {
    FIELDS(Panel_ShareReplayStatus)
    using OnChoiceDelegate = std::function<void()>;

    engine::Ref<engine::Label> m_Title, m_URL;
    engine::Ref<engine::SceneObject> m_Link;  // the video's folder, with a button that copies its path
    engine::Ref<engine::Button> m_CopyToClipboardButton, m_OK, m_Cancel;
    engine::Ref<engine::SceneObject> m_WaitingAnimation;

    bool m_ShowCancelWhenComplete = false;  // set after a failure; Cancel does the same as OK

    void Created() override;
    void Update() override;

    void Open(const std::string& text);
    void Complete(const std::string& title, const std::string& url, const std::string& urlToCopy,
                  OnChoiceDelegate okCallback);
    void Close() { FadeOut(); }
    bool IsWaiting() const;

  private:
    void OnOK();
    void OnCopyToClipboard();

    OnChoiceDelegate m_OnOkDelegate;
    std::string m_URLToCopy;
};
