/*
 * Boots the game with the example edition in the scene and the tests' web service behind it, then
 * clicks three buttons of the main menu. The level, the challenge and the account are set up
 * before the boot, and the first sign-in is refused on purpose. Each button has to open its window
 * with the expected text, and the window is closed before the next click.
 */
#include "tests/online/ExampleEdition.h"

#include "engine/scene/SceneObject.h"
#include "foundation/Localize.h"
#include "online/client/TnManager.h"
#include "tests/game/Game.h"
#include "tests/online/rankings/FixedDate.h"
#include "tests/online/service/ItemRoutes.h"
#include "tests/online/service/RankingRoutes.h"

namespace {

// docs/SERVICE.md tells operators to begin with this example, so it has to work.
TEST_F(GameNotStarted, TheExampleEditionLeadsPlayersToAllThatIsOnline) {
    SetDate(std::chrono::year(2021) / 1 / 13);  // in week 20 of the challenges
    WebService service;
    // The number has to be the week of the date above. Without a live challenge, ShowChallenge
    // hides the tile that the first click needs.
    service.GetRoutes<RankingRoutes>().AddChallenge(20, {}, {});
    const WebService::Account& ada = service.AccountOf("Ada");
    service.GetRoutes<ItemRoutes>().Add(ada, "Gorge");
    // After this refusal, the buttons only lead anywhere if ExampleEdition::Update calls
    // Authenticate a second time.
    service.AnswerNext("bootstrap", {401});  // the first token has expired
    engine::SceneObject::Make("TnManager").Add<TnManager>().Object().Add<ExampleEdition>().m_Token =
        ada.token;
    WriteProfileOfReturningPlayer();
    Boot();
    service.Settle();
    const std::tuple<const char*, const char*, std::string> ways[] = {
        {"FeaturedLevelPanel/BodyButton", "WeeklyChallenges", "Week 20 Challenge"},
        {"MainMenuNew/CommunityButton", "Workshop", "Gorge"},
        {"MainMenuNew/Leaderboards", "Leaderboards", Localize::Get("UI_NO_LEADERBOARD_ENTRIES")}};
    for (const auto& [button, window, text] : ways) {
        EXPECT_EQ(engine::Driver::Click(button), "");
        service.Settle();
        EXPECT_TRUE(Shows(text)) << text;
        EXPECT_EQ(engine::Driver::Click(std::string(window) + "/CancelButton"), "");
        engine::Driver::RunSeconds(1.0);
    }
}

}  // namespace
