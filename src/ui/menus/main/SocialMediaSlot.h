#pragma once

#include <functional>

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

// A row that connects the game to the player's account at an outside service. Not used by any window of this
// edition.
class SocialMediaSlot : public engine::Component {
    FIELDS(SocialMediaSlot)
    using OnAuthorizeDelegate = std::function<void()>;

    OnAuthorizeDelegate m_OnAuthorizeDelegate;
    engine::Ref<engine::Label> m_UsernameText, m_UsernameTextSystemFont, m_StatusText, m_AuthorizeButtonText;
    engine::Ref<engine::Button> m_AuthorizeButton;
    bool m_Authorized = false;

    void Init(OnAuthorizeDelegate authorizeDelegate);
    void Authorize();
    void UnAuthorize();

    void Enabled() override;
    void Disabled() override;
};
