#pragma once

#include <memory>
#include <string>

#include "ui/menus/MenuWindow.h"

namespace engine {
class Image;
class Label;
class RawImage;
class Texture;
class VideoPlayer;
}  // namespace engine
namespace ResponseData {
struct GalleryItem;
}
class GallerySlot;
class PlayReplayButton;
class TwoStateButton;
class WorkshopItemSlot;

// Plays one replay of the gallery. Leads on to the replays next to it, to its player's other replays, and to
// its level.
class Panel_GalleryVideo : public MenuWindow {
    FIELDS(Panel_GalleryVideo)
    engine::Ref<TwoStateButton> m_PlayButton;  // on while the replay is paused or has ended
    // m_DuckingButton is the area around the window; a click there closes the window. m_ClipboardButton
    // copies a link to the replay.
    engine::Ref<engine::Button> m_NextButton, m_PrevButton, m_CancelButton, m_DuckingButton;
    engine::Ref<engine::Button> m_TrashButton, m_WorkshopButton, m_ClipboardButton;
    engine::Ref<engine::RawImage> m_RawImage;
    engine::Ref<PlayReplayButton> m_PlayFromImage;
    engine::Ref<engine::SceneObject> m_WaitAnimation;
    engine::Ref<engine::Image> m_Progress, m_WinIcon, m_LoseIcon;
    engine::Ref<engine::Label> m_CreatedByText, m_CreatedByTextSystemFont, m_NameText, m_NameTextSystemFont;
    engine::Ref<engine::Label> m_WorldText, m_BudgetText, m_MaxStressText, m_RankText, m_DurationText,
        m_CounterText, m_DateText;
    engine::Ref<engine::VideoPlayer> m_VideoPlayer;

    void Created() override { Init(); }
    void Update() override;
    void Closed() override;
    void OnAnimationEventTransitionedOut() override;

    void Open(GallerySlot& slot, int videoIndex, int numVideos);  // videoIndex counts over all pages
    void Close();

    bool IsPointerOverCreatedByName() const;
    bool IsPointerOverLevelName() const;
    std::string GetCreatedByToolTipText() const;
    std::string GetLevelNameToolTipText() const;
    static bool WorkshopPanelActive();  // the replay's level is shown above this window
    void OnDuckingClicked();
    void OnClipboard();

    static std::string FormatDuration(float progress, double lengthSeconds);  // like "0:37  /  1:15"

  private:
    enum class PageJump { None, Forward, Backward };

    void Init();
    void OpenInternal(GallerySlot& slot, int videoIndex, int numVideos);
    void UpdateVideoFooter(const GallerySlot& slot);
    void ProcessInput();
    bool IsPointerOver(const engine::Label& gameFontText, const engine::Label* systemFontText) const;
    void OnNamePressed();

    // Playback, in Panel_GalleryVideoPlayback.cpp.
    void OnPlay();
    void PausePlayback();
    void PrepareCompleted();
    void LoopPointReached();  // the end of the video
    void UpdateWaitAnimation();
    void UpdateProgress();

    void OnNext();
    void OnPrev();
    void JumpToPage(PageJump jump);
    void ShowNeighbour(int videoIndex);

    void OnTrash();
    void OnTrashConfirm(const std::string& entryId);
    static void OnGalleryDeleteComplete(const std::string& failureMessage);
    void OnWorkshop();
    void ReleaseWorkshopSlot();

    // The entry rather than its tile, because the tile gets another entry when the service's list has
    // changed.
    std::shared_ptr<ResponseData::GalleryItem> m_Entry;
    int m_VideoIndex = 0;
    int m_NumVideos = 0;
    std::shared_ptr<engine::Texture> m_RenderTexture;
    int m_FrameCount = 0;  // 0 until the video is prepared
    double m_LengthSeconds = 0.0;
    bool m_WaitingForPrepare = false;
    float m_NumSecondsWaitingForPrepare = 0.0f;
    engine::Ref<WorkshopItemSlot> m_WorkshopSlot;  // an invisible tile of the level, which its panel needs
    PageJump m_JumpToPageAfterClose = PageJump::None;
};
