#pragma once

#include <string>

#include "engine/core/Dice.h"
#include "tests/online/service/CampaignRoutes.h"
#include "tests/online/service/GalleryRoutes.h"
#include "tests/online/service/RankingRoutes.h"
#include "tests/streaming/LiveStream.h"

class LeaderboardPanel;

// What Ada does in the windows of an online edition, however its answers come. Each errand goes as far as the
// windows let her: what she can't click now, she leaves.
class OnlineErrands : public LiveStream {
  protected:
    void SetUp() override;

    // False while one of them tells her to wait.
    bool CloseWindows();

    void PublishLevel();
    void PublishAndUpdateLevel();
    void PlayCampaignLevel(engine::Dice& dice);
    void LookThroughGallery(engine::Dice& dice);
    void PlayWeeklyChallenge(engine::Dice& dice);
    void PlayLevelOfWorkshop(engine::Dice& dice);  // or delete it
    void PlayCampaign(engine::Dice& dice);

    // With a service that answers as it should.
    void ExpectLevelsWerePublishedOnce();
    void ExpectScoresStand();
    void ExpectDownloadsAreCounted();
    void ExpectWindowsShowTheNewest(const std::string& title);

    const WebService::Account* player = nullptr;
    ItemRoutes& levels = service.Area<ItemRoutes>();
    CampaignRoutes& campaigns = service.Area<CampaignRoutes>();
    RankingRoutes& rankings = service.Area<RankingRoutes>();
    GalleryRoutes& gallery = service.Area<GalleryRoutes>();

  private:
    void OpenMenu();
    void OpenWorkshop(const std::string& tab);
    void ShowWeeklyChallenge();
    bool Click(const std::string& path);  // and a moment later
    void SubmitLevel(const std::string& title);
    void ReadStatus();
    void PassLevel();
    static void SendScore(engine::Dice& dice);
    void ExpectOwnScoreOn(LeaderboardPanel& board, const std::string& levelId);

    engine::Bytes m_Payload, m_Picture;
    int m_NumTitles = 0;
};
