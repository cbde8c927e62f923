#pragma once

#include <memory>
#include <set>

#include "online/rankings/WeeklyChallengesCalendar.h"
#include "ui/online/rankings/LeaderboardWindow.h"

namespace engine {
class Label;
}  // namespace engine
namespace ResponseData {
struct Item;
}
class WebPicture;

// The weekly challenge of this week or of an earlier one, with its leaderboard.
class Panel_WeeklyChallenges : public LeaderboardWindow {
    FIELDS(Panel_WeeklyChallenges)
    using Challenge = std::shared_ptr<ResponseData::Item>;

    engine::Ref<engine::SceneObject> m_WorkshopItemParent, m_WaitingForDownloadAnimation;
    engine::Ref<engine::Label> m_Countdown, m_Title;
    engine::Ref<WebPicture> m_Preview;
    engine::Ref<engine::Button> m_GalleryButton, m_PlayButton;

    void Open(const Challenge& item);
    void Close();  // returns to the main menu
    const Challenge& Item() const { return m_Item; }
    bool IsLeaderboardShowing() const;

    static WeeklyChallengesCalendar::Day GetNextMonday();
    static std::string GetCoutdownText();

    void Created() override;
    void Update() override;
    void Closed() override;

  private:
    void PopulateLevelDropdown();
    void StopWaitingForBuckets();
    void MaybeRefreshCurrentChallenge();
    void ShowChallenge();

    void OnGallery();
    void OnPlay();
    void Play();
    void CloseAfterPlay() { FadeOut(); }
    void DownloadPayloadAsync(const Challenge& item);
    void OnPayloadDownloadComplete(const Challenge& item, const std::string& failure);
    static void DisplayDownloadFailedPopup();

    Challenge m_Item;                                // null while the drop-down list is empty
    std::set<std::string> m_ItemsWaitingForPayload;  // by id
    bool m_PlayAfterDownload = false;
    // While true, the status dialog is open for this window. Other windows use that dialog, too.
    bool m_WaitingForBuckets = false;
    int m_LevelDropdownPopulatedToWeek = 0;
};
