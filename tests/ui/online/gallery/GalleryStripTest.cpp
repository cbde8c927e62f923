#include "engine/ui/Label.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "progress/Profile.h"
#include "tests/ui/online/gallery/GalleryOnline.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/online/gallery/GalleryThumbnailPlayer.h"
#include "ui/online/gallery/Panel_LevelCompleteGallery.h"

namespace Driver = engine::Driver;

// Panel_LevelCompleteGallery, which shows other players' replays when a level is passed.
class GalleryStrip : public GalleryOnline {
  protected:
    static Panel_LevelCompleteGallery& Strip() { return *Ui().m_LevelComplete->m_GalleryPanel; }
    static std::string ShownIds() {
        std::string ids;
        for (const GallerySlot* slot : Strip().Object().GetAllBelow<GallerySlot>())
            if (slot->IsActiveAndEnabled()) ids += slot->GalleryItem()->id;
        return ids;
    }
};

TEST(GalleryStripRequests, NameTheKindOfLevel) {
    const std::pair<const char*, const char*> cases[] = {
        {"WI.abc", "items/abc"}, {"WC.123", "weekly_challenge/123"}, {"mAp2V", "leaderboard/mAp2V"}};
    for (const auto& [levelId, place] : cases)
        EXPECT_EQ(Panel_LevelCompleteGallery::GetDownloadThreeCommand(levelId).GetAPIUrl(),
                  "gallery/entries/read/some/in/" + std::string(place) + "/for/me");
}

TEST_F(GalleryStrip, ShowsThreeReplaysOfTheLevelJustPassed) {
    OpenLevel("1-02");
    const std::string level = GameManager::GetLevelId();
    AddEntries(5, {.ownerId = bob, .levelId = level});
    routes.Add({.ownerId = bob, .levelId = "other"});
    Ui().m_LevelComplete->Open();
    Strip().Open();

    // The reply for another level arrives after the panel has moved on to this one, and must not be shown.
    service.Hold("other");
    Strip().Download("other");
    Settle();
    Strip().Close();
    Strip().Download(level);
    service.Release("other");
    Settle();
    EXPECT_EQ(ShownIds(), "g5g4g3");
    EXPECT_FALSE(Strip().m_WaitAnimation->IsActive());

    Click("GalleryPanel/HideButton");
    EXPECT_TRUE(Profile::m_HideOtherPlayerSolutions);
    Strip().Download("nobody's");
    Settle();
    // As long as the player hides the replays, none are downloaded.
    EXPECT_EQ(service.Count("some/in"), 2);
    Click("GalleryPanel/HideButton");
    EXPECT_EQ(Driver::TextOf("NoReplaysText"), Localize::Get("UI_NO_REPLAYS_FOUND"));
    service.AnswerNext("some/in", {200, "<html></html>"});
    Strip().Download("unreachable");
    Settle();
    EXPECT_EQ(Driver::TextOf("NoReplaysText"), Localize::Get("UI_WEB_FAILED"));
    Strip().Download(level);
    for (int i = 0; i < 2; i++) Click("GalleryPanel/HideButton");
    EXPECT_EQ(ShownIds(), "g5g4g3");
    EXPECT_EQ(Strip().ShownSlots().size(), 3u);
    EXPECT_EQ(service.Count("some/in"), 4);  // one for each level, as the game keeps the replies
    EXPECT_EQ(engine::CheckInterface(), Names{});

    Strip().ShownSlots()[1]->Object().name = "Second";
    // One click plays the replay in its tile, a double click opens it in the gallery.
    EXPECT_EQ(Driver::Click("Second"), "");
    CatchUp(*Strip().m_ThumbnailPlayer->m_VideoPlayer);
    EXPECT_TRUE(Strip().m_ThumbnailPlayer->m_VideoPlayer->IsPlaying());
    Driver::RunFrames(5, 0.1);
    EXPECT_EQ(Driver::Click("Second"), "");
    EXPECT_FALSE(Browser().IsActiveAndEnabled());
    Click("Second");
    EXPECT_TRUE(View().IsActiveAndEnabled());
    EXPECT_EQ(View().m_CounterText->Text(), "2 / 5");

    service.SignOut();
    Strip().Download("another");
    Settle();
    EXPECT_EQ(Strip().m_NoReplaysText->Text(), GameManager::GetOfflineMessage());
    EXPECT_TRUE(Strip().m_NoReplaysText->IsActiveAndEnabled());
}
