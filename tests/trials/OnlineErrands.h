#pragma once

#include <string>

#include "engine/core/Dice.h"
#include "tests/online/service/CampaignRoutes.h"
#include "tests/online/service/GalleryRoutes.h"
#include "tests/online/service/RankingRoutes.h"
#include "tests/streaming/LiveStream.h"

class LeaderboardPanel;

// What Ada does online: she publishes levels, plays, rates, looks around and deletes. Each errand goes as far
// as the windows let her, and skips what can't be clicked now. Trials run them while the service's replies
// come late or damaged.
class OnlineErrands : public LiveStream {
  protected:
    void SetUp() override;

    // False while a window is still waiting for a reply.
    bool CloseWindows();

    void PublishLevel();
    void PublishAndUpdateLevel();
    void PlayCampaignLevel(engine::Dice& dice);
    void LookThroughGallery(engine::Dice& dice);
    void PlayWeeklyChallenge(engine::Dice& dice);
    void PlayLevelOfWorkshop(engine::Dice& dice);  // or delete it
    void PlayCampaign(engine::Dice& dice);

    // These checks hold once the service answers as it should.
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
    bool Click(const std::string& path);  // and waits a moment; false if nothing could be clicked
    void SubmitLevel(const std::string& title);
    void ReadStatus();
    void PassLevel();
    static void SendScore(engine::Dice& dice);
    void ExpectOwnScoreOn(LeaderboardPanel& board, const std::string& levelId);

    engine::Bytes m_Payload, m_Picture;
    int m_NumTitles = 0;
};
