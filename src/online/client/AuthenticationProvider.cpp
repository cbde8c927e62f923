/*
 * Passes the result of a platform's sign-in on to the TnManager found when the component is
 * created.
 */
#include "online/client/AuthenticationProvider.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "online/client/TnManager.h"

FIELDS_OF(AuthenticationProvider)
FIELDS_OF_DERIVED(AuthenticationProviderSteam, AuthenticationProvider)
FIELDS_OF_DERIVED(AuthenticationProviderEOS, AuthenticationProvider)
FIELDS_OF(EOS_Manager)

void AuthenticationProvider::Created() {
    m_Client = Object().GetInParents<TnManager>();
}

// Without a TnManager among the parents the result is dropped, here and in AuthenticatedFail.
void AuthenticationProvider::Authenticated(const std::string& token) {
    if (m_Client) m_Client->OnUserAuthenticatedSuccess(token);
}

void AuthenticationProvider::AuthenticatedFail(long responseCode) {
    if (m_Client) m_Client->OnUserAuthenticatedFail(responseCode);
}
