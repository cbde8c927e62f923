#include "bridge/Bridge.h"
#include "engine/ui/Element.h"
#include "foundation/GameManager.h"
#include "online/campaigns/CampaignLayout.h"
#include "online/campaigns/CampaignWorkshop.h"
#include "online/client/TnManager.h"
#include "online/workshop/PersistentWorkshopCampaigns.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "records/level/SandboxLayoutData.h"
#include "tests/Story.h"
#include "tests/ui/online/campaigns/CampaignWindows.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignComplete.h"

namespace {

using engine::KeyCode;

// The workshop's tab in which players put campaigns together from their own levels.
class CampaignEditor : public CampaignWindows {
  protected:
    static const auto& Offered() { return Window().m_PickLevelPanel->m_FileLoader->m_Slots; }
    static Texts Files() { return engine::ListFiles(CampaignLayout::GetSavePath(), ".campaign"); }
    static CampaignLayoutData Saved() {
        return CampaignLayout::Load(CampaignLayout::GetSavePath(), Files().at(0)).value();
    }

    // Passes the level with the bridge that its author has published with it.
    void PassLevel() {
        ASSERT_TRUE(RunUntil([] { return State() == GameState::BUILD; }));
        GoTo(GameState::BUILD);
        Bridge::ClearAndLoad(
            PersistentWorkshopItems::LoadLayout(*Workshop::m_LastPlayedWorkshopItem)->m_Bridge);
        ASSERT_EQ(TryBridge(), Outcome::Passed);
        ASSERT_TRUE(RunUntil([] { return IsShown(*Ui().m_LevelComplete); }));
        engine::Driver::RunFrames(4, 0.1);
    }
};

TEST_F(CampaignEditor, ACampaignIsPutTogetherPublishedDownloadedAndCompleted) {
    Story story;
    CHAPTER(story, "A player publishes a campaign of three levels.");
    OpenTab("MyCampaigns");
    EXPECT_FALSE(IsShown(Editor()));
    Click("MyCampaignsTab/CreateButton");
    Write("MyCampaignsTab/TitleInputField", " A/B <b>tour ");
    Write("MyCampaignsTab/DescriptionInputField", "Three gaps");
    Write("MyCampaignsTab/WinMessageInputField", "Tea is <b>ready");
    Click("AddLevelButton");
    ASSERT_EQ(NamesOf(Offered()), (Texts{"Arch: Twin Towers", "Bay", "Creek"}));
    for (const auto& row : Offered()) ClickOn(*row);
    Click("PickLevelPanel/OKButton");
    ClickOn(*Editor().m_Slots[0]);
    for (int i = 0; i < 2; i++) Click("MoveDownButton");
    EXPECT_EQ(NamesOf(Editor().m_Slots), (Texts{"1: Bay", "2: Creek", "3: Twin Towers"}));
    Click("MyCampaignsTab/SaveButton");
    Click("SubmitToWorkshopButton");
    ExpectStatus("UI_STATUS_SUBMIT_WORKSHOP_SUCCESS");
    EXPECT_EQ(NamesOf(Mine().m_FileLoader->m_Slots), Texts{"A/B <b>tour"});
    EXPECT_EQ(Saved().m_Id, "c1");

    CHAPTER(story, "Another player, on another device, finds and downloads it.");
    engine::SetPersistentFolder(engine::PersistentPath("second_player"));
    Profile::Init();
    Profile::m_PlayedTutorial = true;
    Workshop::Init();
    service.SignIn("Ben");
    EXPECT_TRUE(Files().empty());
    EXPECT_FALSE(PersistentWorkshopCampaigns::Exists("c1"));
    EXPECT_FALSE(PersistentWorkshopItems::Exists("i1"));
    OpenTab("Campaign");
    ASSERT_EQ(Tiles(), Texts{"A/B <b>tour"});
    EXPECT_EQ(NamesOf(View().m_FileLoader->m_Slots), (Texts{"1: Bay", "2: Creek", "3: Arch: Twin Towers"}));
    EXPECT_TRUE(Shows("Three gaps"));
    EXPECT_TRUE(Shows("by Ada"));
    EXPECT_TRUE(Shows("0 of 3 solved"));
    EXPECT_FALSE(IsShown(*View().m_PlayButton));
    EXPECT_FALSE(IsShown(*View().m_TrashButton));
    Click("WorkshopCampaignItemPanel/DownloadButton");
    // The play button appears in the same place, and must not get a double click.
    engine::Driver::RunSeconds(0.5);
    Click("WorkshopCampaignItemPanel/PlayButton");

    CHAPTER(story, "The win message comes once, after the last level.");
    for (const char* title : {"1: Bay", "2: Creek"}) {
        EXPECT_EQ(GameManager::GetLevelTitle(), title);
        ASSERT_NO_FATAL_FAILURE(PassLevel());
        EXPECT_FALSE(Shows("Tea is <b>ready"));
        Click("LevelComplete/NextLevelButton");
    }
    ASSERT_NO_FATAL_FAILURE(PassLevel());
    EXPECT_TRUE(Shows("Tea is <b>ready"));
    Click("TopBar/ExitSimButton");  // leaves the run while the win message is still open
    ASSERT_NO_FATAL_FAILURE(PassLevel());
    EXPECT_FALSE(Shows("Tea is <b>ready"));

    CHAPTER(story, "A campaign without a win message has a usual one.");
    Panel_WorkshopCampaignComplete& dialog = *Ui().m_LevelComplete->m_WorkshopCampaignComplete;
    dialog.Open("Without last words", "");
    EXPECT_TRUE(dialog.m_WinMessageDefaultText->IsActive());
    EXPECT_FALSE(dialog.m_WinMessageTextParent->IsActive());
    Click("WorkshopCampaignComplete/OKButton");
    EXPECT_NE(engine::Driver::GetClickFailureReason("LevelComplete/NextLevelButton"), "");

    CHAPTER(story, "The campaign's view shows that all levels are solved.");
    Click("LevelComplete/ExitButton");
    engine::Driver::RunFrames(4, 0.1);
    EXPECT_TRUE(View().IsActiveAndEnabled());
    EXPECT_EQ(View().m_Progress->Text(), "3 of 3 solved");
    EXPECT_TRUE(View().m_FileLoader->m_Slots[2]->m_PassIcon->IsActive());

    Workshop::Init();  // as when the game starts the next time
    EXPECT_TRUE(CampaignWorkshop::WinMessageHasBeenShown());
    EXPECT_NE(PersistentWorkshopCampaigns::Get("c1")->m_LastPlayed, 0);
}

TEST_F(CampaignEditor, RefusesWhatIsTooShortOrTooLong) {
    for (int i = 4; i <= 102; i++) levels.Add(*ada, "Level " + std::to_string(i));
    levels.Add(service.AccountOf("Ben"), "A stranger's");
    OpenTab("MyCampaigns");
    Click("MyCampaignsTab/CreateButton");
    Write("MyCampaignsTab/TitleInputField", " 橋橋 ");  // two characters; a title needs three
    Click("MyCampaignsTab/SaveButton");
    ExpectWarning(Localize::Get("WARN_WORKSHOP_MIN_TITLE_LEN", "3"));
    EXPECT_TRUE(Files().empty());

    // A description that is too long for its field can be scrolled.
    EXPECT_NE(engine::Driver::GetClickFailureReason("DescriptionInputField/Bar"), "");
    Editor().m_DescriptionInputField->SetText(std::string(60, '\n') + "The end");
    service.Settle();
    Click("DescriptionInputField/Bar");
    EXPECT_GT(Editor()
                  .m_DescriptionInputField->Object()
                  .FindChild("Area/Text")
                  ->Get<engine::Element>()
                  ->Position()
                  .y,
              100.0f);

    // Two levels can be saved, but publishing needs three.
    Editor().m_TitleInputField->SetText("Duo");
    for (const char* id : {"i1", "i2"}) Editor().AddLevelToCampaign(id, id);
    for (int i = 0; i < 2; i++) Click("MyCampaignsTab/SaveButton");
    EXPECT_EQ(Files().size(), 1u);
    Click("SubmitToWorkshopButton");
    ExpectWarning(Localize::Get("POPUP_WORKSHOP_CAMPAIGN_THREE_LEVELS"));

    TakeSounds();
    Click("RemoveLevelButton");
    ClickOn(*Editor().m_Slots[0]);
    Click("MoveUpButton");
    EXPECT_EQ(TakeSounds(), (Texts{"ui_error", "ui_menu_select", "ui_error"}));

    // A campaign holds 16 levels.
    // With 14 in it, two more can be chosen, and a third only in place of another.
    for (int i = 3; i <= 14; i++) Editor().AddLevelToCampaign("i" + std::to_string(i), "Level");
    Click("AddLevelButton");
    EXPECT_EQ(Offered().size(), 102u - 14u);
    TakeSounds();
    for (const size_t row : {0, 1, 2, 0, 2}) ClickOn(*Offered()[row]);
    EXPECT_EQ(TakeSounds(),
              (Texts{"ui_menu_select", "ui_menu_select", "ui_error", "ui_menu_select", "ui_menu_select"}));
    PressKey(KeyCode::Escape);
    EXPECT_EQ(Editor().m_Slots.size(), 14u);
    EXPECT_FALSE(IsShown(*Window().m_PickLevelPanel));
    EXPECT_FALSE(Window().m_Animator->IsClosing());
}

TEST_F(CampaignEditor, NoMishapCostsACampaignItsLevelsOrItsId) {
    // "unlisted" isn't in the list of Ada's levels that the service sends.
    Publish("Dam");
    const Texts all = {"i1", "unlisted", "i2", "i3", "i4"};
    campaigns.Add(*ada, "Tour", all);
    ASSERT_TRUE(CampaignLayout::Save("Tour", "c1", "Tour", "", "", all));

    // Saved before that list has arrived, the campaign keeps all its levels.
    service.Hold("only_owned_by_me");
    OpenTab("MyCampaigns");
    Click("MyCampaignsTab/SaveButton");
    EXPECT_EQ(Saved().m_ItemIds, all);
    // Nobody knows yet how many levels can be published.
    EXPECT_FALSE(Editor().m_SubmitToWorkshopButton->m_IsInteractable);
    service.Release("");
    service.Settle();
    ClickOn(*Editor().m_Slots.at(3));
    Click("MoveUpButton");
    ClickOn(*Editor().m_Slots[0]);
    Click("RemoveLevelButton");
    // Nobody can tell whether the workshop still has the campaign.
    // It is updated, not published a second time.
    service.AnswerNext("c1/read", {503});
    Click("SubmitToWorkshopButton");
    ExpectStatus("UI_STATUS_SUBMIT_WORKSHOP_SUCCESS");
    EXPECT_EQ(campaigns.Find("c1")->itemIds, (Texts{"unlisted", "i3", "i2", "i4"}));
    EXPECT_EQ(service.Count("campaign/create"), 0);

    for (const WebService::Reply& reply : WebService::Garbage()) {
        service.AnswerNext("/v1/", reply, 3);
        OpenTab("MyCampaigns");
        EXPECT_TRUE(Editor().m_Slots.empty()) << reply.body.substr(0, 60);
        Click("SubmitToWorkshopButton");
        Click("Status/OK");
        Click("MyCampaignsTab/SaveButton");
        EXPECT_EQ(Saved().m_Id, "c1");
        EXPECT_EQ(Saved().m_ItemIds.size(), 4u);
    }

    // The workshop has lost the campaign, so it is published again, with a new id.
    campaigns.campaigns.clear();
    OpenTab("MyCampaigns");
    service.AnswerNext("campaign/create", {500});
    Click("SubmitToWorkshopButton");
    ExpectStatus("UI_STATUS_SUBMIT_WORKSHOP_FAILED");
    Click("SubmitToWorkshopButton");
    ExpectStatus("UI_STATUS_SUBMIT_WORKSHOP_SUCCESS");
    EXPECT_EQ(Saved().m_Id, "c2");
}

TEST_F(CampaignEditor, ALevelThatLeftTheWorkshopHasARowOnceTheWholeListIsKnown) {
    for (int i = 4; i <= 102; i++) levels.Add(*ada, "Level " + std::to_string(i));
    levels.Remove("i2");
    ASSERT_TRUE(CampaignLayout::Save("Tour", "", "Tour", "", "", {"i4", "i2", "i1", "i4"}));

    // The service lists 100 levels per page, and "i1" is on the second. As long as that page is missing,
    // nobody knows which levels are gone: their rows are hidden, but the campaign keeps them.
    for (const WebService::Reply& reply :
         {WebService::Reply{500}, {200, R"({"data":[],"meta":{"last_page":3}})"}}) {
        service.AnswerNext("page=2&per_page=100", reply);
        OpenTab("MyCampaigns");
        EXPECT_EQ(NamesOf(Editor().m_Slots), (Texts{"1: Level 4", "2: Level 4"}));
    }
    ClickOn(*Editor().m_Slots.at(1));
    Click("RemoveLevelButton");
    Click("MyCampaignsTab/SaveButton");
    EXPECT_EQ(Saved().m_ItemIds, (Texts{"i4", "i2", "i1"}));

    // Whoever wants to add levels then has them listed again.
    service.AnswerNext("only_owned_by_me", {503});
    Click("AddLevelButton");
    EXPECT_TRUE(Shows(Localize::Get("UI_WEB_FAILED_HINT")));
    Click("PickLevelPanel/CancelButton");
    Click("AddLevelButton");
    EXPECT_EQ(Offered().size(), 99u);
    Click("PickLevelPanel/CancelButton");
    ASSERT_EQ(NamesOf(Editor().m_Slots), (Texts{"1: Level 4", "2: No longer in the workshop", "3: Creek"}));
    Click("SubmitToWorkshopButton");  // only two of the three levels could be played
    ExpectWarning(Localize::Get("POPUP_WORKSHOP_CAMPAIGN_THREE_LEVELS"));
    EXPECT_EQ(service.Count("campaign/create"), 0);
    ClickOn(*Editor().m_Slots[1]);
    Click("RemoveLevelButton");
    Click("MyCampaignsTab/SaveButton");
    EXPECT_EQ(Saved().m_ItemIds, (Texts{"i4", "i1"}));

    // A service may count no pages for a player without levels.
    service.AnswerNext("only_owned_by_me", {200, R"({"data":[],"meta":{"last_page":0}})"});
    OpenTab("MyCampaigns");
    Click("AddLevelButton");
    EXPECT_TRUE(Shows(Localize::Get("UI_WORKSHOP_CAMPAIGN_NOTHING_TO_PICK")));
    Click("PickLevelPanel/CancelButton");

    Workshop::SetLocalUser({});  // after an outage, the game may not know yet which levels are the player's
    Click("AddLevelButton");
    EXPECT_TRUE(Shows(Localize::Get("UI_WEB_FAILED_HINT")));
}

TEST_F(CampaignEditor, KeepsUnsavedChangesUntilThePlayerGivesThemUp) {
    const Texts saved = {"i1", "i2"}, changed = {"i2", "i3"};
    for (const char* name : {"A", "B"}) ASSERT_TRUE(CampaignLayout::Save(name, "", name, "", "", saved));
    OpenTab("MyCampaigns");
    const auto& rows = Mine().m_FileLoader->m_Slots;
    const std::string question = Localize::Get("POPUP_WORKSHOP_CAMPAIGN_LOSE_CHANGES");
    ClickOn(*rows[1]);  // nothing has changed yet, so there is no question
    EXPECT_FALSE(Shows(question));

    Write("MyCampaignsTab/DescriptionInputField", "Unsaved");
    ClickOn(*Editor().m_Slots[0]);
    Click("RemoveLevelButton");
    Editor().AddLevelToCampaign("i3", "Bay");
    const auto expectChanges = [&](const std::string& after) {
        EXPECT_EQ(Editor().m_TitleInputField->Text(), "B") << after;
        EXPECT_EQ(Editor().m_DescriptionInputField->Text(), "Unsaved") << after;
        EXPECT_EQ(Editor().GetItemIds(), changed) << after;
        EXPECT_EQ(NamesOf(Editor().m_Slots), (Texts{"1: Twin Towers", "2: Bay"})) << after;
        EXPECT_TRUE(IsShown(Editor())) << after;
    };
    OpenTab("Levels");
    OpenTab("MyCampaigns");
    expectChanges("another tab");
    for (const bool isOffline : {true, false}) {
        TnManager::m_ForceOffline = isOffline;
        engine::Driver::RunFrames(2);
        service.Settle();
        expectChanges(isOffline ? "the connection is lost" : "the connection is back");
    }
    PressKey(KeyCode::Escape);
    engine::Driver::RunFrames(4, 0.1);
    ASSERT_FALSE(IsShown(Window()));
    OpenTab("MyCampaigns");
    expectChanges("the window was closed");

    // Another campaign would take their place.
    for (const bool isNew : {true, false}) {
        isNew ? Click("MyCampaignsTab/CreateButton") : ClickOn(*rows[0]);
        EXPECT_TRUE(Shows(question));
        Click("PopUpMessage/CancelButton");
        expectChanges("the player has decided to keep them");
    }
    ClickOn(*rows[0]);
    Click("PopUpMessage/OkButton");
    EXPECT_EQ(Editor().m_TitleInputField->Text(), "A");
    EXPECT_EQ(Editor().GetItemIds(), saved);
}

TEST_F(CampaignEditor, DeletesTheFileThatItReadAndSaysHowTheWorkshopTookIt) {
    const std::string folder = CampaignLayout::GetSavePath(), bystander = engine::PersistentPath("Bystander");
    for (const char* name : {"B", "C"})
        ASSERT_TRUE(CampaignLayout::Save(name, campaigns.Add(*ada, name, {"i1"}).id, name, "", "", {}));
    ASSERT_TRUE(engine::WriteTextFile(bystander, "mine"));
    // This file claims to be another one, outside the folder. Only the file that was read may be deleted.
    ASSERT_TRUE(
        engine::WriteTextFile(folder + "/A.campaign", R"({"m_Filename":"../Bystander","m_Title":"A"})"));
    ASSERT_TRUE(engine::WriteTextFile(folder + "/Torn.campaign", "{"));
    OpenTab("MyCampaigns");
    const auto& rows = Mine().m_FileLoader->m_Slots;
    ASSERT_EQ(NamesOf(rows), (Texts{"A", "B", "C"}));

    Editor().m_TitleInputField->SetText("Unsaved");
    ClickOn(*rows[0]);
    EXPECT_EQ(Editor().m_TitleInputField->Text(), "Unsaved");
    TakeSounds();
    Mine().ScrollUp();
    Mine().ScrollDown();
    Mine().SlotHoverCallback(*rows[2], true);  // the first hover after opening makes no sound
    Mine().SlotHoverCallback(*rows[0], true);
    EXPECT_EQ(TakeSounds(), (Texts{"ui_error", "ui_menu_hover", "ui_menu_hover"}));

    const auto deleteOpenCampaign = [&] {
        Click("MyCampaignsTab/DeleteButton");
        Click("PopUpMessage/OkButton");
    };
    deleteOpenCampaign();
    EXPECT_TRUE(engine::FileExists(bystander));
    EXPECT_EQ(Editor().m_TitleInputField->Text(), "B");
    service.AnswerNext("DELETE", {500});
    deleteOpenCampaign();
    ExpectStatus("UI_STATUS_DELETE_CAMPAIGN_FAILED");
    deleteOpenCampaign();
    ExpectStatus("UI_STATUS_DELETE_CAMPAIGN_SUCCESS");
    EXPECT_TRUE(campaigns.Find("c1"));
    EXPECT_FALSE(campaigns.Find("c2"));
    EXPECT_EQ(Files(), Texts{"Torn.campaign"});
    EXPECT_FALSE(IsShown(Editor()));

    service.SignOut();
    service.Settle();
    EXPECT_FALSE(Mine().m_MyCampaignsParent->IsActive());
    EXPECT_TRUE(Shows(Localize::Get("UI_WORKSHOP_CAMPAIGN_OFFLINE_HINT")));
}

}  // namespace
