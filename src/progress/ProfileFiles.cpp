// Profile's reading and writing of its three files, and of the copies of two of them in the cloud.

#include <cerrno>
#include <optional>
#include <set>
#include <utility>

#include "engine/content/Content.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "foundation/FileErrors.h"
#include "foundation/GamePersistentPath.h"
#include "foundation/PendingPopUps.h"
#include "foundation/utils/Utils.h"
#include "online/platform/GooglePlayServicesCloudSave.h"
#include "online/platform/MobileServices.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "progress/ProfileLeaderboardsProxy.h"
#include "progress/ProfileProgressProxy.h"
#include "progress/ProfileProxy.h"
#include "saves/SaveRetryQueue.h"

using engine::AsyncSave;
using engine::Bytes;
using engine::CloudStatus;
using engine::FileResult;

namespace {

std::string ProfilesFolder() {
    return engine::JoinPath(GamePersistentPath::GetPersistentDataDirectory(), Profile::SAVE_DIRECTORY);
}

std::string ProfilePath(const std::string& filename) {
    return Utils::SafeJoinPath(ProfilesFolder(), filename);
}

// "{0}" in a warning is replaced by the reason, here and in the functions below.
void WarnWithReason(const std::string& warning, const std::string& reason) {
    engine::LogWarning(Utils::ReplaceAll(warning, "{0}", reason));
}

// The record's StaticType drives the conversion, so settings, progress and best scores all share
// this one function.
template <class Record>
Bytes Encode(const Record& record) {
    const std::string text = engine::RecordToJson(Record::StaticType(), &record).ToText(2) + "\n";
    return {text.begin(), text.end()};
}

// Empty bytes give no record and no warning. Text that isn't a JSON object gives no record and one
// warning.
template <class Record>
std::optional<Record> Decode(const Bytes& bytes, const std::string& warning) {
    if (bytes.empty()) return std::nullopt;
    // Never log this error: it quotes the file, which may hold sign-in tokens.
    std::string error;
    const engine::Json json = engine::Json::Parse(std::string(bytes.begin(), bytes.end()), error);
    if (!json.IsObject()) {
        WarnWithReason(warning, "the text is damaged");
        return std::nullopt;
    }
    // A mistake in the contents doesn't discard the record. Each is logged, and the record is
    // still returned, so one bad value doesn't cost the player the rest of the file.
    Record record;
    for (const std::string& mistake : engine::RecordFromJson(Record::StaticType(), &record, json))
        WarnWithReason(warning, mistake);
    return record;
}

// Profile files that exist but couldn't be read, and damaged ones that couldn't be renamed. They aren't
// overwritten until the next start, even if they become readable before.
std::set<std::string> g_ProtectedFiles;

// A protected file fails at once with EACCES, without reaching the queue. That result passes
// through the same Then, so it is logged like a failed write.
AsyncSave WriteProfileFile(const std::string& filename, Bytes bytes, const std::string& warning) {
    const AsyncSave saving = g_ProtectedFiles.contains(filename)
                                 ? FileResult{EACCES}
                                 : SaveRetryQueue::Write(ProfilePath(filename), std::move(bytes));
    return saving.Then([warning](FileResult result) {
        if (!result) WarnWithReason(warning, result.ErrorMessage());
    });
}

void ReportUnreadableFile(const std::string& filename, FileResult result) {
    const char* name = filename == Profile::DEFAULT_PROFILE_NAME                     ? "MAINMENU_SETTINGS"
                       : filename == Profile::DEFAULT_PROFILE_CAMPAIGN_PROGRESS_NAME ? "MAINMENU_CAMPAIGN"
                                                                                     : "UI_LEADERBOARDS";
    // The text is built when the pop-up asks for it, not here, because the language may still
    // change: it is one of the settings being read. The captured name points to a string literal,
    // so it stays valid.
    PendingPopUps::Add(
        {[name, result] { return FileErrors::DescribeFailedOpen(Localize::Get(name), result); }});
}

// Returns no record for a missing, unreadable or damaged file. Only a missing one passes silently;
// the others also raise a pop-up, and are either renamed or protected from being overwritten.
template <class Record>
std::optional<Record> ReadProfileFile(const std::string& filename, const std::string& warning) {
    const std::string path = ProfilePath(filename);
    Bytes bytes;
    const FileResult result = engine::ReadFile(path, bytes);
    if (result.error == ENOENT) return std::nullopt;  // a new player has no file yet
    if (!result)
        WarnWithReason(warning, result == FileErrors::Damaged ? "it is too large" : result.ErrorMessage());
    else if (std::optional<Record> record = Decode<Record>(bytes, warning))
        return record;
    // Reading worked but gave no record, so the file counts as damaged. This includes an empty
    // file, about which Decode logs nothing.
    const FileResult error = result ? FileErrors::Damaged : result;
    // Only a damaged file is renamed, which frees its name for the next save. With another error,
    // such as EACCES, the right side of || isn't evaluated: the file stays where it is, and
    // WriteProfileFile refuses to replace it.
    if (error != FileErrors::Damaged || !Utils::RenameDamagedFile(path)) g_ProtectedFiles.insert(filename);
    ReportUnreadableFile(filename, error);
    return std::nullopt;
}

// Leaves the progress in memory alone; the callers decide whether to merge the result or replace
// with it.
std::optional<ProfileProgressProxy> ReadLocalProgress() {
    return ReadProfileFile<ProfileProgressProxy>(Profile::DEFAULT_PROFILE_CAMPAIGN_PROGRESS_NAME,
                                                 "Caught exception reading profile: '{0}'");
}

}  // namespace

// The cloud gets the settings whether or not the local write succeeds, and without the merging
// that campaign progress needs. The returned save tells only about the local file.
AsyncSave Profile::Write(const std::string& filename) {
    const Bytes bytes = Encode(ProfileProxy::FromProfile());
    if (MobileServices::IsCloudSaveAvailable())
        GooglePlayServicesCloudSave::SaveAsync(filename, Localize::Get("MAINMENU_SETTINGS"), bytes);
    return WriteProfileFile(filename, bytes, "Exception {0} when trying to write profile");
}

AsyncSave Profile::SaveCampaignProgress() {
    if (!Campaign::HasStartedCampaign()) return FileResult();
    // Play can begin while the cloud's copy is still being downloaded. The local file is unread until then,
    // so merge it before it is overwritten.
    if (!m_ProfileProgressReadAttempted) MergeLocalCampaignProgress();
    return WriteCampaignProgress(DEFAULT_PROFILE_CAMPAIGN_PROGRESS_NAME);
}

AsyncSave Profile::WriteCampaignProgress(const std::string& filename) {
    // Later reads merge into the progress in memory instead of replacing it.
    m_ProfileProgressReadAttempted = true;
    // The file and the cloud get this same snapshot. The cloud's part may be put off by
    // UploadCampaignProgress, and the returned save doesn't wait for it.
    const Bytes bytes = Encode(ProfileProgressProxy{Campaign::m_CampaignProgress.m_State});
    const AsyncSave saving =
        WriteProfileFile(filename, bytes, "Exception {0} trying to write campaign progress");
    if (MobileServices::IsCloudSaveAvailable()) UploadCampaignProgress(filename, bytes);
    return saving;
}

AsyncSave Profile::ReplaceCampaignProgress() {
    // Set before writing, so that UploadCampaignProgress uploads at once. It also makes
    // OnCampaignProgressReadComplete ignore a download that is still running, which would
    // otherwise merge the old progress back in.
    m_CloudProgress = CloudProgress::Merged;
    // Otherwise a later merge would bring back the levels that the settings file held.
    m_StoredProgress.Reset();
    return WriteCampaignProgress(DEFAULT_PROFILE_CAMPAIGN_PROGRESS_NAME);
}

AsyncSave Profile::SaveLeaderboardsProgress() {
    return WriteLeaderboardsProgress(DEFAULT_PROFILE_LEADERBOARDS_PROGRESS_NAME);
}

// Best scores are written to the local file only, so there is no cloud state to consider here.
AsyncSave Profile::WriteLeaderboardsProgress(const std::string& filename) {
    const ProfileLeaderboardsProxy proxy{LeaderBoards::m_CachedBestScores,
                                         LeaderBoards::m_CachedBestUnbrokenScores};
    return WriteProfileFile(filename, Encode(proxy),
                            "Exception {0} trying to write file: '" + ProfilePath(filename) + "'");
}

bool Profile::Load() {
    // Set even if the read fails, so a missing or damaged file counts as attempted too.
    // OnCloudFilesListed clears it again when it needs the cloud's copy.
    m_ProfileReadAttempted = true;
    const auto proxy =
        ReadProfileFile<ProfileProxy>(DEFAULT_PROFILE_NAME, "Caught exception reading profile: {0}");
    if (proxy) DeserializeProxy(*proxy);
    return proxy.has_value();
}

bool Profile::LoadCampaignProgress() {
    m_ProfileProgressReadAttempted = true;
    const auto proxy = ReadLocalProgress();
    if (!proxy) return false;
    // DeserializeProxy put the settings file's copy of the levels here. Both sources are combined
    // first, because the call below replaces the campaign's state. Without a progress file, the
    // levels that DeserializeProxy applied stay in use.
    CampaignProgress best = m_StoredProgress;
    best.Merge(proxy->m_CampaignLevels);
    DeserializeCampaignProgressProxy({best.m_State});
    return true;
}

bool Profile::LoadLeaderboardsProgress() {
    const auto proxy = ReadProfileFile<ProfileLeaderboardsProxy>(DEFAULT_PROFILE_LEADERBOARDS_PROGRESS_NAME,
                                                                 "Caught exception reading profile: {0}");
    if (proxy) DeserializeLeaderboardsProgressProxy(*proxy);
    return proxy.has_value();
}

// Replaces the whole state unless the new map is empty. A caller that must keep levels already in
// memory has to save them first and merge them afterwards.
void Profile::DeserializeCampaignProgressProxy(const ProfileProgressProxy& proxy) {
    ApplyCampaignLevels(proxy.m_CampaignLevels);
}

// Unlike campaign levels, empty lists also replace what is in memory.
void Profile::DeserializeLeaderboardsProgressProxy(const ProfileLeaderboardsProxy& proxy) {
    LeaderBoards::m_CachedBestScores = proxy.m_CachedBestScores;
    LeaderBoards::m_CachedBestUnbrokenScores = proxy.m_CachedBestUnbrokenScores;
}

int64_t Profile::GetLastWriteTime(const std::string& filename) {
    return engine::LastWriteTicks(ProfilePath(filename));
}

// Reads the settings from the newer copy, local or in the cloud. The progress of both is merged, also when
// the player signs in late.
void Profile::OnCloudFilesListed(bool succeeded) {
    if (!m_ProfileReadAttempted) {
        const int64_t localWriteTime = GetLastWriteTime(DEFAULT_PROFILE_NAME);
        // If this is true, || skips Load below, and OnProfileReadComplete reads the local file
        // just before it applies the download.
        const bool isNewerInCloud = MobileServices::ShouldLoadFromCloud(DEFAULT_PROFILE_NAME, localWriteTime);
        // Where the local file is damaged, an older copy from the cloud is better than nothing.
        if (isNewerInCloud ||
            (!Load() && GooglePlayServicesCloudSave::FileExistsInCloud(DEFAULT_PROFILE_NAME))) {
            // The start waits for the download, because a save before it would replace the cloud's copy.
            m_ProfileReadAttempted = false;
            LoadFromCloudAsync();
        }
    }
    if (GooglePlayServicesCloudSave::FileExistsInCloud(DEFAULT_PROFILE_CAMPAIGN_PROGRESS_NAME)) {
        // A repeated listing doesn't start a second download, nor one after the merge. The local
        // progress isn't read here; OnCampaignProgressReadComplete does that.
        if (m_CloudProgress == CloudProgress::Unknown) LoadCampaignProgressFromCloudAsync();
        return;
    }
    // With no copy in the cloud there is nothing to merge, so uploads may begin. After a failed
    // listing the absence proves nothing: the state stays Unknown, and the next save tries a
    // download first.
    if (succeeded && m_CloudProgress == CloudProgress::Unknown) m_CloudProgress = CloudProgress::Merged;
    if (!m_ProfileProgressReadAttempted) LoadCampaignProgress();
}

void Profile::LoadFromCloudAsync() {
    GooglePlayServicesCloudSave::LoadAsync(DEFAULT_PROFILE_NAME, OnProfileReadComplete);
}

void Profile::OnProfileReadComplete(CloudStatus status, const Bytes& bytes) {
    // Read the local file first: its settings remain if the cloud's copy turns out to be unreadable.
    if (!m_ProfileReadAttempted) Load();
    if (status != CloudStatus::Success) return;
    // Applying the cloud's settings replaces this list, so keep the local one. It isn't const
    // because map::merge moves entries out of it.
    auto localAchievements = m_LocalAchievementIDsUnlockedList;
    // DeserializeProxy resets m_StoredProgress, so these levels would be lost without a copy.
    const CampaignLevelStates localLevels = m_StoredProgress.m_State;
    ProfileLoadProcessBytes(bytes);
    // An achievement present in both keeps the cloud's time, since map::merge skips existing keys.
    // If the cloud has 3 and the device 3 and 5, only 5 is added.
    m_LocalAchievementIDsUnlockedList.merge(localAchievements);
    m_StoredProgress.Merge(localLevels);
    Campaign::m_CampaignProgress.Merge(localLevels);
}

void Profile::ProfileLoadProcessBytes(const Bytes& bytes) {
    if (const auto proxy = Decode<ProfileProxy>(bytes, "Caught exception deserializing profile: '{0}'"))
        DeserializeProxy(*proxy);
}

void Profile::LoadCampaignProgressFromCloudAsync() {
    // Set before the request, so that a callback running at once isn't overwritten with
    // Downloading.
    m_CloudProgress = CloudProgress::Downloading;
    GooglePlayServicesCloudSave::LoadAsync(DEFAULT_PROFILE_CAMPAIGN_PROGRESS_NAME,
                                           OnCampaignProgressReadComplete);
}

void Profile::OnCampaignProgressReadComplete(CloudStatus status, const Bytes& bytes) {
    // ReplaceCampaignProgress was called during the download.
    if (m_CloudProgress == CloudProgress::Merged) return;
    // From here on the progress counts as read. The old value tells whether memory already held
    // progress that must survive the download.
    const bool wasRead = std::exchange(m_ProfileProgressReadAttempted, true);
    if (status != CloudStatus::Success) {
        m_CloudProgress = CloudProgress::Unknown;  // the next save tries the download again
        // Without the cloud's copy, the local file is the only source left. If it was read before,
        // memory is already up to date.
        if (!wasRead) LoadCampaignProgress();
        return;
    }
    // The next call replaces the state, including anything solved during the download.
    const CampaignLevelStates known = Campaign::m_CampaignProgress.m_State;
    CamapignProgressLoadProcessBytes(bytes);
    MergeLocalCampaignProgress();
    if (wasRead) Campaign::m_CampaignProgress.Merge(known);
    // Must come before the write below; otherwise UploadCampaignProgress would only mark the
    // upload as due again.
    m_CloudProgress = CloudProgress::Merged;
    // Three saves during the download set the flag three times but cause one upload here, holding
    // the merged progress.
    if (std::exchange(m_ProgressUploadIsDue, false))
        WriteCampaignProgress(DEFAULT_PROFILE_CAMPAIGN_PROGRESS_NAME);
}

void Profile::CamapignProgressLoadProcessBytes(const Bytes& bytes) {
    const auto proxy =
        Decode<ProfileProgressProxy>(bytes, "Caught exception deserializing campaign progress: '{0}'");
    if (proxy) DeserializeCampaignProgressProxy(*proxy);
}

// Adds both local sources to memory: the copy from the settings file and the progress file itself.
// A missing or unreadable file adds nothing.
void Profile::MergeLocalCampaignProgress() {
    Campaign::m_CampaignProgress.Merge(m_StoredProgress.m_State);
    if (const auto local = ReadLocalProgress()) Campaign::m_CampaignProgress.Merge(local->m_CampaignLevels);
}

void Profile::UploadCampaignProgress(const std::string& filename, const Bytes& bytes) {
    if (m_CloudProgress == CloudProgress::Merged)
        return GooglePlayServicesCloudSave::SaveAsync(filename, Localize::Get("MAINMENU_CAMPAIGN"), bytes);
    // These bytes aren't kept. When the download has been merged, OnCampaignProgressReadComplete
    // encodes the progress afresh and uploads that. If a download is already running, marking the
    // upload is enough.
    m_ProgressUploadIsDue = true;
    if (m_CloudProgress == CloudProgress::Unknown) LoadCampaignProgressFromCloudAsync();
}
