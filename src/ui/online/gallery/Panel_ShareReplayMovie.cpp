// The steps of one share, from the captured frames to the saved video and its upload to the gallery.

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <future>
#include <utility>

#include "bridge/edges/StressSamples.h"
#include "engine/core/DateText.h"
#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/core/Time.h"
#include "engine/core/Worker.h"
#include "engine/render/Texture.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsTextures.h"
#include "game/Version.h"
#include "level/Sandbox.h"
#include "online/gallery/Gallery.h"
#include "progress/AchievementManager.h"
#include "records/level/SandboxLayoutData.h"
#include "sim/GameStateSim.h"
#include "ui/online/gallery/Panel_ShareReplay.h"
#include "ui/online/gallery/Panel_ShareReplayStatus.h"
#include "ui/popups/PopUpWarning.h"
#include "view/Cameras.h"
#include "view/Replays.h"
#include "view/audio/InterfaceAudio.h"

namespace {

// Share moves the panel this far down instead of deactivating it, since the panel still has to
// count time and finish the share behind the status window.
constexpr engine::Vector2 OffScreen{0.0f, -5000.0f};

// A missing file gives no value without a log entry here, an unreadable one also logs a warning.
// An empty file does give a value, so the caller has to check the size too.
std::optional<engine::Bytes> LoadReplayVideo(const std::string& path) {
    if (!engine::FileExists(path)) return std::nullopt;
    std::optional<engine::Bytes> video = engine::ReadFile(path);
    if (!video) engine::LogWarning("LoadReplayVideo caused exception: the file can't be read");
    return video;
}

// Turns the first captured frame into a PNG. Each side is limited on its own with `min`, so a
// picture that is already smaller than the preview size isn't enlarged.
std::optional<engine::Bytes> CreateReplayPreview() {
    const AsyncCapture* capture = Cameras::m_AsyncCapture;
    const AsyncCapture::Frame* frame = capture ? capture->GetFirstFrame() : nullptr;
    if (!frame || capture->width() <= 0 || capture->height() <= 0) return std::nullopt;
    engine::Texture picture(capture->width(), capture->height(), engine::Color::Black());
    if (!AsyncCapture::CopyFrame(*frame, picture)) return std::nullopt;
    return Utils::ScaleTexture(picture, std::min(Gallery::VIDEO_PREVIEW_WIDTH, picture.Width()),
                               std::min(Gallery::VIDEO_PREVIEW_HEIGHT, picture.Height()))
        ->ToPng();
}

// In the campaign this stays empty, because the upload body then carries the level in `m_LevelId`
// instead. A sandbox without a current layout has no id either.
std::string GetItemId() {
    const GameMode mode = GameManager::GetGameMode();
    if (mode == GameMode::WORKSHOP) return GameManager::GetLevelId();
    return mode == GameMode::SANDBOX && Sandbox::m_CurrentLayoutData
               ? Sandbox::m_CurrentLayoutData->m_Workshop.m_Id
               : "";
}

}  // namespace

void Panel_ShareReplay::Share(ShareReplayFlags flags) {
    m_Failed = false;
    m_ShareReplayFlags = flags;
    if (flags == ShareReplayFlags::None) return PopUpWarning::Display(Localize::Get("WARN_REPLAY_SHARE"));
    // Replies and compressions remember the number they started with, so those of an earlier share
    // can be told apart and dropped.
    m_ShareNumber++;
    Status().Open(Localize::Get("UI_STATUS_COMPRESSING_REPLAY"));
    // Has to be set before StartSaveVideo, which can fail at once. OnFailure clears it again, and
    // a later assignment would undo that.
    m_Compressing = true;
    m_CompressionSeconds = 0.0f;
    m_CompressionTimedOut = false;
    m_RectTransform->SetPosition(OffScreen);
    InterfaceAudio::Play("ui_menu_accept");
    StartSaveVideo();
}

// Tests single bits, so one value can ask for the gallery and the local copy together.
bool Panel_ShareReplay::HasShareFlag(ShareReplayFlags flag) const {
    return (static_cast<int>(m_ShareReplayFlags) & static_cast<int>(flag)) != 0;
}

// Runs two clocks in unscaled time: one limits the compression, the other starts when the
// compression is done and keeps the sharing message up for a minimum time.
void Panel_ShareReplay::UpdateShare() {
    const float seconds = engine::Time::UnscaledFrameTime();
    if (m_MovieCompressed) {
        m_ShareTimeSeconds += seconds;
        // The time is tested first, so a result that arrives early keeps its flag until the
        // minimum has passed. The exchange then clears the flag, so the result is shown once.
        if (m_ShareTimeSeconds > SHARE_DURATION_MIN_SECONDS && std::exchange(m_SharingCompleted, false))
            SharingComplete(m_SharingCompleteMessage);
    }
    if (!m_Compressing) return;
    m_CompressionSeconds += seconds;
    if (m_CompressionSeconds <= SHARE_TIMEOUT_SECONDS) return;
    // Clears `m_Compressing`, so the time-out is reported once. The worker isn't stopped, but
    // RunCompression ignores its late result for the same reason.
    OnFailure("Timeout");
    m_CompressionTimedOut = true;
}

void Panel_ShareReplay::StartSaveVideo() {
    // The share is still marked as compressing here, so the time-out in UpdateShare ends it.
    if (!m_Compressor || !Cameras::m_AsyncCapture) return;
    Replays::CreateReplayMovieDirectory();
    // Whether the folder could be created is judged by its existence. The failure must go through
    // OnFailure, or the status window would keep waiting until the time-out.
    if (!Utils::DirectoryExists(Replays::m_Path)) {
        PopUpWarning::Display(Localize::Get("WARN_REPLAY_CREATE_DIR_FAIL", Replays::m_PathForPublicDisplay));
        return OnFailure("No folder");
    }
    // Local time with the year first, so that the names sort by time. It is exact to the second,
    // so two shares within one second would get the same name.
    const std::string name =
        "ZV2-" + engine::DateText(engine::Time::LocalTicks(), "yyyyMMdd_HHmmss") + ".mp4";
    m_FullPathMovieJustCompressed = engine::JoinPath(Replays::m_Path, name);
    RunCompression(m_Compressor(*Cameras::m_AsyncCapture, m_FullPathMovieJustCompressed));
}

// Each compression has its own worker, so one that is still busy after its time-out doesn't delay the next.
void Panel_ShareReplay::RunCompression(Compression compression) {
    // The callback below holds the worker too, which keeps it alive until the result has been
    // collected.
    const auto worker = std::make_shared<engine::Worker>();
    // A shared future can be copied along with the callback and read more than once, as is done
    // below.
    const auto failure = worker->Run(std::move(compression)).share();
    OnStart();
    engine::CallEveryFrame(this, [this, worker, failure, share = m_ShareNumber] {
        // A wait of zero seconds only asks for the state and doesn't hold up the frame. Returning
        // true keeps the callback going, false ends it.
        if (failure.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return true;
        // The result holds a message if the compression failed and is empty if it succeeded. It
        // counts only if no newer share has begun and this one hasn't timed out.
        if (share == m_ShareNumber && m_Compressing) failure.get() ? OnFailure(*failure.get()) : OnFinish();
        return false;
    });
}

// The message goes to the log only, and the player reads a general text. The Cancel flag must be
// set before Complete, which picks the button by it, and the empty path hides the link.
void Panel_ShareReplay::OnFailure(const std::string& message) {
    engine::LogWarning("Failure " + message);
    Status().m_ShowCancelWhenComplete = true;
    Status().Complete(Localize::Get("UI_SHAREREPLAY_COMPRESSION_FAILED"), "", "", UnPause);
    FadeOut();
    m_Compressing = false;
    m_Failed = true;
}

void Panel_ShareReplay::OnFinish() {
    if (m_Failed || m_CompressionTimedOut) return;
    // Starts the minimum time for the sharing message, which UpdateShare counts once
    // `m_MovieCompressed` is set.
    m_ShareTimeSeconds = 0.0f;
    m_MovieCompressed = true;
    m_Compressing = false;
    m_SharedEntryId.clear();
    Status().m_Title->SetText(Localize::Get("UI_SHAREREPLAY_SHARING"));
    // Without an upload the share has already succeeded, since the video is on the disc.
    HasShareFlag(ShareReplayFlags::Gallery) ? UploadMovie() : SetResult(true);
    // Must come after UploadMovie, which has read the whole file into memory by the time it
    // returns. The file can go even though the upload may still be running.
    if (!HasShareFlag(ShareReplayFlags::Local)) Utils::DeleteFile(m_FullPathMovieJustCompressed);
}

void Panel_ShareReplay::UploadMovie() {
    const std::optional<GalleryUploadBody> body = CreateGalleryUploadBody(m_FullPathMovieJustCompressed);
    if (!body) return SetResult(false);
    // The reply can come after the panel is gone or after another share has begun, so both the
    // reference and the share number are checked.
    Gallery::UploadReplayAsync(*body, [self = engine::Ref(this), share = m_ShareNumber](
                                          const auto& entryId, const std::string& failure) {
        if (self && self->m_ShareNumber == share) self->OnShareGalleryComplete(entryId, failure);
    });
}

// Gives no value if the video or its preview can't be had, and logs the reason, so an incomplete
// entry is never uploaded.
std::optional<GalleryUploadBody> Panel_ShareReplay::CreateGalleryUploadBody(
    const std::string& fullPathVideo) {
    if (fullPathVideo.empty()) return std::nullopt;
    const auto fail = [&](const char* reason) {
        engine::LogWarning("Aborting Replay Upload for " + fullPathVideo + " due to " + reason);
        return std::nullopt;
    };
    std::optional<engine::Bytes> video = LoadReplayVideo(fullPathVideo);
    if (!video || video->empty()) return fail("failure loading video from disc");
    std::optional<engine::Bytes> preview = CreateReplayPreview();
    if (!preview) return fail("failure creating video preview");

    // Stress is sent in percent: a normalized 0.85 becomes 85.
    return GalleryUploadBody{
        .m_Build = std::to_string(Version::m_BuildNumber),
        .m_LevelId = GameManager::GetGameMode() == GameMode::CAMPAIGN ? GameManager::GetLevelId() : "",
        .m_ItemId = GetItemId(),
        .m_Result = GameStateSim::m_LevelPassed ? "win" : "fail",
        .m_MaxStress = StressSamples::m_MaxStressNormalized * 100.0f,
        .m_BudgetUsed = GameStateSim::m_BudgetUsed,
        .m_Video = std::move(*video),
        .m_VideoPreview = std::move(*preview),
    };
}

// A missing id means that the upload failed. The reason is only logged, and the player gets the
// general text from SetResult.
void Panel_ShareReplay::OnShareGalleryComplete(const std::optional<std::string>& entryId,
                                               const std::string& failureMessage) {
    if (!entryId) engine::LogWarning("Failed to share replay: " + failureMessage);
    m_SharedEntryId = entryId.value_or("");
    SetResult(entryId.has_value());
    Pause();
}

// Only stores the outcome. UpdateShare shows it through SharingComplete when the minimum time is
// over.
void Panel_ShareReplay::SetResult(bool hasSucceeded) {
    Status().m_ShowCancelWhenComplete = !hasSucceeded;
    m_SharingCompleteMessage =
        Localize::Get(hasSucceeded ? "UI_SHAREREPLAY_SUCCESS" : "UI_SHAREREPLAY_FAILED");
    m_SharingCompleted = true;
}

void Panel_ShareReplay::SharingComplete(const std::string& message) {
    // The window shows the public form of the path, while its copy button gets this real folder.
    const std::string folder = std::filesystem::path(m_FullPathMovieJustCompressed).parent_path().string();
    // The run continues once the player has closed this message, not already when the window behind it
    // closes.
    Status().Complete(message, Replays::m_PathForPublicDisplay, folder,
                      std::exchange(m_UnPauseOnExit, false) ? UnPause : nullptr);
    FadeOut();
    AchievementManager::UnlockAchievement(AchievementData::Achievement::ShareReplay);
}
