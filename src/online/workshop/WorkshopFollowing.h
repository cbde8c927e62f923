#pragma once

#include <string>

#include "online/client/ResponseData.h"

// The authors whom the player follows. The profile's list is the valid one; differences are sent to the
// service from time to time.
class WorkshopFollowing {
  public:
    static constexpr float BACK_END_SYNC_INTERVAL_SECONDS = 300.0f;

    static void Init() { SetNextSyncTime(); }
    static void UpdateManual();
    static void SyncToBackEnd();
    static void SetNextSyncTime();

    static void FollowUserId(const ResponseData::User& user);
    static void UnFollowUserId(const std::string& userId);
    static bool IsFollowingUserId(const std::string& userId);

    // Tell the service of the choices that the functions above have stored in the profile.
    static void FollowPlayerAsync(const std::string& userId);
    static void UnFollowPlayerAsync(const std::string& userId);

  private:
    static void FollowPlayerComplete(const std::string& userId);
    static void UnFollowPlayerComplete(const std::string& userId);

    static inline float m_NextBackEndSync = 0.0f;
};
