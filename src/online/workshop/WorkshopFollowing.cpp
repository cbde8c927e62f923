/*
 * Keeps the authors the player follows in step with the service, using two sets of ids in the
 * profile: the player's choices and what the service has confirmed. Following and unfollowing
 * change only the first set. UpdateManual regularly has the differences sent, and the completion
 * functions update the second set.
 */
#include "online/workshop/WorkshopFollowing.h"

#include "engine/core/Time.h"
#include "online/workshop/BackEndSync.h"
#include "progress/Profile.h"

void WorkshopFollowing::UpdateManual() {
    if (engine::Time::UnscaledNow() > m_NextBackEndSync) SyncToBackEnd();
}

void WorkshopFollowing::SyncToBackEnd() {
    BackEndSync::SendNextDifferences(Profile::m_FollowingUserIds, Profile::m_FollowingUserIdsBackEnd,
                                     FollowPlayerAsync, UnFollowPlayerAsync);
    // Counted from the sending, not from the replies: after a sync at 1000 seconds, UpdateManual
    // starts the next one once 1300 has passed.
    SetNextSyncTime();
}

void WorkshopFollowing::SetNextSyncTime() {
    m_NextBackEndSync = engine::Time::UnscaledNow() + BACK_END_SYNC_INTERVAL_SECONDS;
}

// An author without an id is ignored, because the service could never confirm it.
void WorkshopFollowing::FollowUserId(const ResponseData::User& user) {
    // The second value of insert is true only for a new id, so following an author twice doesn't
    // save the profile again.
    if (!user.id.empty() && Profile::m_FollowingUserIds.insert(user.id).second) Profile::Save();
}

void WorkshopFollowing::UnFollowUserId(const std::string& userId) {
    if (Profile::m_FollowingUserIds.erase(userId) > 0) Profile::Save();
}

// Looks at the player's choice, not at the confirmed set, so a change shows at once.
bool WorkshopFollowing::IsFollowingUserId(const std::string& userId) {
    return Profile::m_FollowingUserIds.contains(userId);
}

void WorkshopFollowing::FollowPlayerAsync(const std::string& userId) {
    BackEndSync::SendChange(Command::Action::UserFollow, userId, FollowPlayerComplete);
}

void WorkshopFollowing::UnFollowPlayerAsync(const std::string& userId) {
    BackEndSync::SendChange(Command::Action::UserUnfollow, userId, UnFollowPlayerComplete);
}

void WorkshopFollowing::FollowPlayerComplete(const std::string& userId) {
    BackEndSync::ConfirmAdded(Profile::m_FollowingUserIdsBackEnd, userId,
                              "ADDED " + userId + " to followed users on back end");
}

void WorkshopFollowing::UnFollowPlayerComplete(const std::string& userId) {
    BackEndSync::ConfirmRemoved(Profile::m_FollowingUserIdsBackEnd, userId,
                                "REMOVED " + userId + " from followed users on back end");
}
