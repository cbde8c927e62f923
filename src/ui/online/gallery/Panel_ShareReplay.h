#pragma once

#include <functional>
#include <optional>
#include <string>

#include "online/gallery/GalleryUploadBody.h"
#include "ui/menus/MenuWindow.h"

namespace engine {
class Element;
class Label;
class TextField;
}  // namespace engine
class AsyncCapture;
class Panel_Replay;
class Panel_ShareReplayStatus;

enum class ShareReplayFlags : int { None = 0, Local = 1, Gallery = 2, LocalAndGallery = Local | Gallery };

// Makes a video of the last run, and saves it or shares it in the gallery. The window opens when its object
// is activated. While it shares, it waits outside the screen, and Panel_ShareReplayStatus shows the progress.
class Panel_ShareReplay : public MenuWindow {
    FIELDS(Panel_ShareReplay)
    // Compresses the video on a thread of its own, so it has to hold all data that it needs. Returns an error
    // message if it fails.
    using Compression = std::function<std::optional<std::string>()>;
    using Compressor = std::function<Compression(const AsyncCapture& capture, const std::string& moviePath)>;

    static constexpr float SHARE_DURATION_MIN_SECONDS = 1.0f;
    static constexpr float SHARE_TIMEOUT_SECONDS = 30.0f;
    static constexpr int MAX_DESCRIPTION_CHARS = 140;

    static inline Compressor m_Compressor;  // this edition has none, so every share ends with a time-out

    engine::Ref<engine::Element> m_RectTransform;
    engine::Ref<engine::Label> m_ReplaySavingText, m_CharCountText;
    engine::Ref<Panel_Replay> m_Replay;
    engine::Ref<engine::Button> m_Cancel, m_SaveLocal, m_Gallery;
    engine::Ref<engine::TextField> m_InputField;

    // Opened resets both, so callers set them after opening the window.
    bool m_UnPauseOnExit = false;
    bool m_ResumeRecordingReplayOnExit = false;

    void Created() override;
    void Opened() override;
    void Update() override;
    void Closed() override;

    void Share(ShareReplayFlags flags);
    bool InputFieldHasFocus() const;
    const std::string& SharedEntryId() const { return m_SharedEntryId; }
    static void Pause();
    static void UnPause();

    // Called with the state of the compression.
    void OnStart() {}
    void OnProgress(const std::string& /*message*/) {}
    void OnSuccess(const std::string& /*message*/) { m_Failed = false; }
    void OnFailure(const std::string& message);
    void OnFinish();

    void OnShareGalleryComplete(const std::optional<std::string>& entryId, const std::string& failureMessage);
    static std::optional<GalleryUploadBody> CreateGalleryUploadBody(const std::string& fullPathVideo);

  private:
    static Panel_ShareReplayStatus& Status();
    void OnCancel();
    void OnSaveLocal() { Share(ShareReplayFlags::Local); }
    void OnGallery() { Share(ShareReplayFlags::LocalAndGallery); }
    void RefreshCharCount();

    // Making and sharing the video, in Panel_ShareReplayMovie.cpp.
    bool HasShareFlag(ShareReplayFlags flag) const;
    void UpdateShare();
    void StartSaveVideo();
    void RunCompression(Compression compression);
    void UploadMovie();
    void SetResult(bool hasSucceeded);
    void SharingComplete(const std::string& message);

    bool m_RestoreLiveStress = false;
    int m_ShareNumber = 0;  // number of the latest share; replies to earlier ones are ignored
    ShareReplayFlags m_ShareReplayFlags = ShareReplayFlags::None;
    bool m_Compressing = false;
    float m_CompressionSeconds = 0.0f;
    bool m_CompressionTimedOut = false;
    bool m_Failed = false;
    bool m_MovieCompressed = false;
    std::string m_FullPathMovieJustCompressed;
    float m_ShareTimeSeconds = 0.0f;  // since the movie was compressed
    bool m_SharingCompleted = false;  // the result is known but not shown yet
    std::string m_SharingCompleteMessage;
    std::string m_SharedEntryId;
};
