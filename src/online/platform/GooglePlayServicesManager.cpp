/*
 * Runs the sign-in and starts what depends on its result. SignIn sets the state to PENDING, which
 * ends with the answer in OnSignInComplete or with the time-out in CheckForTimeOut, whichever
 * comes first. A success starts the achievements and the cloud saves, while a failure has the
 * profile loaded here.
 */
#include "online/platform/GooglePlayServicesManager.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Time.h"
#include "foundation/GameManager.h"
#include "online/platform/GooglePlayServicesAchievements.h"
#include "online/platform/GooglePlayServicesCloudSave.h"
#include "online/platform/PlatformLog.h"
#include "progress/Profile.h"

using engine::GameServices;

void GooglePlayServicesManager::Init() {
    if (GameServices::instance) GameServices::instance->EnableSavedGames();
}

void GooglePlayServicesManager::SignIn() {
    GameManager::CallBeforeProfileInitialized();
    Profile::Init();
    if (!GameServices::instance) return HandleSignInFailure();
    // Set before Authenticate, because an answer inside the call would otherwise be overwritten
    // with PENDING.
    m_SignInState = GooglePlayServicesSignInState::PENDING;
    m_StartSignInTime = engine::Time::Now();
    GameServices::instance->Authenticate(OnSignInComplete);
}

// A success counts even after the time-out. A second success is ignored, because initialising the cloud again
// would empty the queues that are already in use.
void GooglePlayServicesManager::OnSignInComplete(GameServices::SignInResult result) {
    PlatformLog::Write("Sign In Took " + PlatformLog::SecondsSince(m_StartSignInTime) +
                       " seconds with result " + engine::NameOf(result));
    if (SignedIn()) return;
    if (result != GameServices::SignInResult::Success) return HandleSignInFailure();
    m_SignInState = GooglePlayServicesSignInState::SUCCESS;
    GooglePlayServicesAchievements::Init();
    GooglePlayServicesCloudSave::Init();
}

void GooglePlayServicesManager::CheckForTimeOut() {
    if (m_SignInState != GooglePlayServicesSignInState::PENDING) return;
    if (engine::Time::Now() - m_StartSignInTime > TIMEOUT_SECONDS) HandleSignInFailure();
}

void GooglePlayServicesManager::HandleSignInFailure() {
    m_SignInState = GooglePlayServicesSignInState::FAILURE;
    // This can run twice, for example when a failed answer arrives after the time-out of 30
    // seconds. The two checks keep a profile that was already read from being loaded again.
    if (!Profile::ProfileReadAttempted()) Profile::Load();
    if (!Profile::ProfileProgressReadAttempted()) Profile::LoadCampaignProgress();
}
