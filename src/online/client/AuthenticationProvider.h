#pragma once

#include <string>

#include "engine/scene/Component.h"

class TnManager;

// How a platform's sign-in hands the web service's token to the client, on whose object or below which it
// stands. Authenticate ends in exactly one call of Authenticated or AuthenticatedFail.
class AuthenticationProvider : public engine::Component {
    FIELDS(AuthenticationProvider)
    void Created() override;

    virtual void Authenticate() {}
    void Authenticated(const std::string& token);
    void AuthenticatedFail(long responseCode);

  private:
    engine::Ref<TnManager> m_Client;
};

// The desktop stores sign nobody in in this edition, and no scene holds these three.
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
