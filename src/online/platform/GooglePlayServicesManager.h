#pragma once

#include "engine/platform/GameServices.h"

enum class GooglePlayServicesSignInState : int { UNINITIALIZED, PENDING, SUCCESS, FAILURE };

// Signs the player in to the phone's game services, once. The profile is read afterwards, whether the sign-in
// succeeds or not.
class GooglePlayServicesManager {
  public:
    static constexpr float TIMEOUT_SECONDS = 30.0f;

    static inline GooglePlayServicesSignInState m_SignInState = GooglePlayServicesSignInState::UNINITIALIZED;

    static void Init();
    static void SignIn();
    static void CheckForTimeOut();
    static void HandleSignInFailure();
    static bool SignedIn() { return m_SignInState == GooglePlayServicesSignInState::SUCCESS; }
    static bool SignInCompleted() {
        return SignedIn() || m_SignInState == GooglePlayServicesSignInState::FAILURE;
    }

  private:
    static void OnSignInComplete(engine::GameServices::SignInResult result);

    static inline float m_StartSignInTime = 0.0f;
};
