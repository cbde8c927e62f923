#include "tests/online/ExampleEdition.h"

#include "engine/scene/SceneObject.h"
#include "online/client/TnManager.h"
#include "tests/game/Game.h"
#include "tests/online/service/ItemRoutes.h"

namespace {

// docs/SERVICE.md tells operators to begin with this example, so it has to work.
TEST_F(GameNotStarted, TheExampleEditionLeadsPlayersIntoTheWorkshop) {
    WebService service;
    const WebService::Account& ada = service.AccountOf("Ada");
    service.Area<ItemRoutes>().Add(ada, "Gorge");
    service.AnswerNext("bootstrap", {401});  // the first token has expired
    engine::SceneObject::Make("TnManager").Add<TnManager>().Object().Add<ExampleEdition>().m_Token =
        ada.token;
    WriteProfileOfReturningPlayer();
    Boot();
    service.Settle();
    EXPECT_EQ(engine::Driver::Click("MainMenuNew/CommunityButton"), "");
    service.Settle();
    EXPECT_TRUE(Shows("Gorge"));
}

}  // namespace
