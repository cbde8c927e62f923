#pragma once

#include <string>

#include "engine/core/Random.h"
#include "tests/online/service/CampaignRoutes.h"
#include "tests/online/service/GalleryRoutes.h"
#include "tests/online/service/RankingRoutes.h"
#include "tests/streaming/LiveStream.h"

class LeaderboardPanel;

// What Ada does online: she publishes levels, plays, rates, looks around and deletes. Each action goes as far
// as the windows let her, and skips what can't be clicked now. Trials run them while the service's replies
// come late or damaged.
class OnlineActions : public LiveStream {
  protected:
    void SetUp() override;

    // False while a window is still waiting for a reply.
    bool CloseWindows();

    void PublishLevel();
    void PublishAndUpdateLevel();
    void PlayCampaignLevel(engine::Random& random);
    void LookThroughGallery(engine::Random& random);
    void PlayWeeklyChallenge(engine::Random& random);
    void PlayWorkshopLevel(engine::Random& random);  // or delete it
    void PlayCampaign(engine::Random& random);

    // These checks hold once the service answers as it should.
    void ExpectLevelsWerePublishedOnce();
    void ExpectScoresStand();
    void ExpectDownloadsAreCounted();
    void ExpectWindowsShowTheNewest(const std::string& title);

    const WebService::Account* player = nullptr;
    ItemRoutes& levels = service.GetRoutes<ItemRoutes>();
    CampaignRoutes& campaigns = service.GetRoutes<CampaignRoutes>();
    RankingRoutes& rankings = service.GetRoutes<RankingRoutes>();
    GalleryRoutes& gallery = service.GetRoutes<GalleryRoutes>();

  private:
    void OpenMenu();
    void OpenWorkshop(const std::string& tab);
    void ShowWeeklyChallenge();
    bool Click(const std::string& path);  // and waits a moment; false if nothing could be clicked
    void SubmitLevel(const std::string& title);
    void CheckStatus();
    void PassLevel();
    static void SendScore(engine::Random& random);
    void ExpectOwnScoreOn(LeaderboardPanel& board, const std::string& levelId);

    engine::Bytes m_Payload, m_Picture;
    int m_NumTitles = 0;
};
