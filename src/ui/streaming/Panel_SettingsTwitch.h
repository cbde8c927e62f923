#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Label;
class TextField;
}  // namespace engine
class PointerEvents;
namespace ResponseData {
struct LinkToKeloTwitch;
}

// The tab of the settings in which the streamer links the game to a channel, and starts and stops the stream.
class Panel_SettingsTwitch : public engine::Component {
    FIELDS(Panel_SettingsTwitch)
    engine::Ref<engine::Label> m_URL;  // link to the page where the streamer gets a key

    engine::Ref<engine::SceneObject> m_LinkNotEnabledParent;
    engine::Ref<engine::TextField> m_KeyInputField;
    engine::Ref<PointerEvents> m_KeyInputFieldPointerEvents;
    engine::Ref<engine::Button> m_KeyLinkButton;
    engine::Ref<engine::SceneObject> m_LinkingAnimation;

    engine::Ref<engine::Label> m_EnableIntegrationStatusText;
    engine::Ref<engine::Label> m_TwitchUserName, m_TwitchUserNameSystemFont;
    engine::Ref<engine::SceneObject> m_LinkEnabledParent;
    engine::Ref<engine::Button> m_EnableIntegrationButton;  // unlinks the channel
    engine::Ref<engine::Label> m_EnableIntegrationButtonText;

    engine::Ref<engine::SceneObject> m_SessionContainer;
    engine::Ref<engine::Label> m_SessionActive;
    engine::Ref<engine::Label> m_StartingSessionText;
    engine::Ref<engine::Button> m_StartSessionButton;  // also stops the session
    engine::Ref<engine::Label> m_StartSessionButtonText;

    void Init();
    void OnEnableManual();
    void OnDisableManual();
    void UpdateManual();

  private:
    void ShowLinkState() const;
    void ShowStatus() const;
    void MaybePasteKey() const;
    void UpdateURL();
    bool IsPointerOverURL() const;

    void OnKeyLink();
    void LinkWithKeloTwitchAsync(const std::string& key);
    void LinkWithKeloTwitchFinished(const ResponseData::LinkToKeloTwitch* reply, long responseCode);
    void LinkWithKeloTwitchFailed(long responseCode);
    void OnLinkSuccess() const;
    void EndLinking();
    void OnEnableIntegration();
    void OnStartSession();

    std::string m_KeyFromUser;  // set while the request to link it is in flight; a secret, so never log it
    bool m_URLIsUnderlined = false;
};
