#pragma once

#include <string>

#include "engine/scene/Component.h"

class TnManager;

// Base class for a platform's sign-in, which gets the web service's token for the player. The component
// stands on the same object as TnManager or below it. Authenticate has to end in exactly one call of
// Authenticated or AuthenticatedFail.
class AuthenticationProvider : public engine::Component {
    FIELDS(AuthenticationProvider)
    void Created() override;

    virtual void Authenticate() {}
    void Authenticated(const std::string& token);
    void AuthenticatedFail(long responseCode);

  private:
    engine::Ref<TnManager> m_Client;
};

// AuthenticationProviderSteam, AuthenticationProviderEOS and EOS_Manager are for desktop stores. This edition
// signs nobody in there, so no scene contains them.
class AuthenticationProviderSteam : public AuthenticationProvider {
    FIELDS(AuthenticationProviderSteam)
    void AuthenticateSteamUser(const std::string& /*hexTicket*/) {}
};

class AuthenticationProviderEOS : public AuthenticationProvider {
    FIELDS(AuthenticationProviderEOS)
};

class EOS_Manager : public engine::Component {
    FIELDS(EOS_Manager)
};
