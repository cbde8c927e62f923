/*
 * Tests the main menu and the windows that it leads to: which entries it shows, where each one
 * goes, and how it fits and scales on different screens. Most tests click through Driver like a
 * player, then compare the open panels and the sounds. Entries that are hidden offline are invoked
 * or switched on directly, and parts that the menu doesn't show by itself are built from
 * templates. Several tests also check that a window puts back the state it found, such as time
 * scale and paused sounds.
 */
#include "engine/content/Content.h"
#include "engine/core/Time.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/InterfaceCheck.h"
#include "engine/ui/Label.h"
#include "online/rankings/WeeklyChallenges.h"
#include "progress/Profile.h"
#include "tests/ui/menus/Menus.h"
#include "ui/menus/main/Panel_Credits.h"
#include "ui/menus/main/Panel_MainMenuFeaturedLevel.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/menus/main/SocialMediaSlot.h"
#include "ui/online/gallery/Panel_Gallery.h"
#include "ui/online/rankings/Panel_WeeklyChallenges.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/settings/Panel_Settings.h"
#include "ui/streaming/Panel_SettingsTwitch.h"
#include "view/audio/AudioMixerManager.h"

using namespace engine;

namespace {

// Panel_MainMenuNew, the main menu, and the small windows around it.
class MainMenuPanel : public Menus {
  protected:
    static Panel_MainMenuNew& Menu() { return *Ui().m_MainMenuNew; }
    // Collects the buttons in the order in which they stand below the menu. Hidden ones don't turn
    // up, which is why the gallery is missing from the list expected in the first test.
    static Names Entries() {
        Names names;
        for (const Button* button : Menu().Object().GetAllBelow<Button>())
            names.push_back(button->Object().name);
        return names;
    }
};

TEST_F(MainMenuPanel, OffersWhatWorksWithoutTheWebAndAsksBeforeEscapeQuits) {
    EXPECT_EQ(Entries(), (Names{"CampaignButton", "SandboxButton", "SettingsMobileButton", "ExitMobileButton",
                                "CreditsButton"}));
    // An empty text means that the pointer reached the button and nothing lay in front of it.
    EXPECT_EQ(Driver::MoveOver("MainMenuNew/SandboxButton"), "");
    Settle();
    EXPECT_EQ(TakeSounds(), Names{"ui_menu_hover"});
    EXPECT_EQ(Menu().m_SandboxButton.m_Background->m_Color, Ui().m_MenuSlotHoverColor);

    PressKey(KeyCode::Escape);
    EXPECT_EQ(TextOf("PopUpMessage/Message"), "Quit the game?");
    // Escape answers the question with no, so it takes a third one to ask again before OK can
    // quit.
    PressKey(KeyCode::Escape);
    EXPECT_EQ(OpenPanels(), Names{"MainMenuNew"});
    EXPECT_FALSE(engine::Window::IsEnding());
    PressKey(KeyCode::Escape);
    Click("PopUpMessage/OkButton");
    EXPECT_TRUE(engine::Window::IsEnding());
}

TEST_F(MainMenuPanel, ItsHiddenEntriesLeadToTheirWindows) {
    // These buttons are hidden as long as the game is offline, but their windows have to work.
    const std::pair<Button*, Component*> entries[] = {
        {Menu().m_GalleryButton.m_Button, Ui().m_Gallery.Get()},
        {Menu().m_CommunityButton.m_Button, Ui().m_Workshop.Get()},
        {Menu().m_TwitchButton, Ui().m_Settings->m_TwitchPanel.Get()}};
    for (const auto& [entry, window] : entries) {
        // Each entry closes the main menu, so it has to be opened again for the next one.
        Menu().Open(false);
        // Calls the handler directly, because a hidden button can't be hit by a click.
        entry->m_OnClick.Invoke();
        Settle();
        EXPECT_TRUE(window->IsActiveAndEnabled()) << entry->Object().name;
        EXPECT_FALSE(Menu().IsActiveAndEnabled()) << entry->Object().name;
    }
    EXPECT_TRUE(Ui().m_Gallery->m_ReturnToMainMenu);
}

TEST_F(MainMenuPanel, FitsWithEveryEntryThatTheWebAdds) {
    for (Button* entry : {Menu().m_GalleryButton.m_Button.Get(), Menu().m_CommunityButton.m_Button.Get(),
                          Menu().m_Leaderboards.m_Button.Get(), Menu().m_TwitchButton.Get()})
        entry->Object().SetActive(true);
    Menu().m_FeaturedLevelPanel->Object().SetActive(true);
    for (const auto& [width, height] : {std::pair(1280, 720), {1024, 768}, {2400, 1080}, {1920, 1080}}) {
        Screen::SetSize(width, height);
        // Gives the layout a few frames to follow the new size before it is checked.
        // CheckInterface returns one text for each fault, so an empty list passes.
        Driver::RunFrames(3);
        EXPECT_EQ(CheckInterface(), Names()) << width;
    }
}

TEST_F(MainMenuPanel, LeavesForTheEditorAtOnceAndInSilence) {
    EXPECT_EQ(Driver::Click("MainMenuNew/SandboxButton"), "");
    // Checked without settling first, since the editor has to be there right after the click, with
    // no fading in between.
    EXPECT_EQ(State(), GameState::SANDBOX);
    EXPECT_EQ(GameManager::GetGameMode(), GameMode::SANDBOX);
    EXPECT_FALSE(Menu().IsActiveAndEnabled());
    // Hover sounds are left out, as moving the pointer to the button may cause one.
    EXPECT_EQ(TakeSoundsButHovers(), Names{});
}

TEST_F(MainMenuPanel, ChallengesAppearPulseUntilChosenAndRememberTheirOwnLevel) {
    const auto width = [] { return Menu().m_CampaignButton.m_Button->GetElement().Size().x; };
    const auto pulse = [] { return Menu().m_ChallengesButton.m_Button->GetTransform().LocalScale().x; };
    EXPECT_EQ(width(), 225.0f);
    EarnAllMarks({2});
    Settle();
    EXPECT_EQ(width(), 173.0f);  // makes room for ChallengesButton
    // A scale above 1 shows that the button is pulsing to draw attention, which it does until it
    // has been clicked once.
    EXPECT_GT(pulse(), 1.0f);

    // Two different worlds, so that a mix-up would show: the challenges button must lead to 2c3,
    // and the campaign button, although used after it, to 4m7.
    Profile::m_LastLoadedCampaignLevelId = "4m7";
    Profile::m_LastLoadedCampaignChallengeLevelId = "2c3";
    Click("MainMenuNew/ChallengesButton");
    EXPECT_EQ(TextOf("Campaign/WorldName"), "Red Canyon: challenges");
    EXPECT_EQ(TextOf("Campaign/LevelName"), "2-03C Hot Feet");
    PressKey(KeyCode::Escape);
    EXPECT_TRUE(Profile::m_HasClickedChallenges);
    EXPECT_EQ(pulse(), 1.0f);
    Click("MainMenuNew/CampaignButton");
    EXPECT_EQ(TextOf("Campaign/LevelName"), "4-07 Hot Feet");
}

TEST_F(MainMenuPanel, GrowsOnWideScreensAndStaysWhenReopenedWhileClosing) {
    // The height stays at 1000, so the widths stand for screens 1.3, 1.55 and 2.4 times as wide as
    // high.
    for (const auto& [width, scale] : {std::pair(1300, 1.0f), {1550, 1.15f}, {2400, 1.3f}}) {
        Screen::SetSize(width, 1000);
        Driver::RunFrames();
        EXPECT_NEAR(Menu().m_ScalingNodes.back()->GetTransform().LocalScale().x, scale, 1e-4f);
    }
    // Closing without the immediate flag takes some frames. Opening again in the middle has to
    // cancel it, or the end of the closing would hide the menu that was just opened.
    Menu().Close(false);
    Driver::RunFrames(3);
    Menu().Open(false);
    Settle();
    EXPECT_EQ(OpenPanels(), Names{"MainMenuNew"});
}

TEST_F(MainMenuPanel, ShowsALinkThatHasAnAddressAndRestsItAfterATap) {
    Menu().Close(true);
    // A fresh copy gets its address before it is opened for the first time. Its own name keeps the
    // paths below from finding the usual menu.
    auto& menu = *MakeFromTemplate("panels/menus/main_menu", &Ui().Object())->Get<Panel_MainMenuNew>();
    menu.Object().name = "Linked";
    menu.m_RedditAddress = "https://forum.example.org";
    menu.Open(false);
    Settle();
    // This link was given no address, so its button has to stay hidden.
    EXPECT_FALSE(menu.m_DiscordButton->IsActiveAndEnabled());
    Click("Linked/RedditButton");
    EXPECT_FALSE(menu.m_RedditButton->IsInteractable());
    Driver::RunSeconds(2.4);  // the button rests for a moment after each click
    Click("Linked/RedditButton");
    // Two sounds prove that both clicks got through, the second one after the rest.
    EXPECT_EQ(TakeSoundsButHovers(), (Names{"ui_menu_select", "ui_menu_select"}));
}

TEST_F(MainMenuPanel, CreditsPutTimeAndSoundBackAsTheyFoundThem) {
    // Opened over a run in slow motion, with its sounds playing or paused.
    for (const bool wasMuted : {false, true}) {
        if (wasMuted) AudioMixerManager::PauseSFX();
        // Neither 0 nor 1, so the check below notices if closing merely sets the normal speed
        // instead of the one it found.
        Time::SetScale(0.2f);
        Ui().m_Credits->Open();
        Settle();
        EXPECT_EQ(Time::Scale(), 0.0f);
        EXPECT_TRUE(AudioMixerManager::m_PausedSFX);
        // Each round closes the window in a different way, by key or by a change of state, and
        // both must restore the same things.
        wasMuted ? PressKey(KeyCode::Escape) : Ui().m_Credits->CloseOnStateChange();
        EXPECT_EQ(OpenPanels(), Names{"MainMenuNew"});
        EXPECT_EQ(Time::Scale(), 0.2f);
        EXPECT_EQ(AudioMixerManager::m_PausedSFX, wasMuted);
    }
}

TEST_F(MainMenuPanel, TheFeaturedLevelWaitsForItsPictureAndIsNewUntilViewed) {
    // A shared pointer of its own, so changes made through it later also reach the entry in the
    // list.
    const auto item =
        WeeklyChallenges::m_WeeklyChallenges.emplace_back(std::make_shared<ResponseData::Item>());
    item->id = "WC.7";
    // Set before Init, so that the panel starts out waiting for the picture.
    item->m_PreviewLoading = true;
    Panel_MainMenuFeaturedLevel& featured = *Menu().m_FeaturedLevelPanel;
    featured.Object().SetActive(true);
    featured.Init("WC.7");
    Settle();
    EXPECT_TRUE(featured.m_WaitingAnimation->IsActive());
    EXPECT_TRUE(featured.m_NewBanner->IsActive());
    item->m_PreviewLoading = false;
    Settle();
    Window::ReportPause(true);  // opens the pause menu above the main menu
    Settle();
    // Clicks at the bare position instead of by path, as the pause menu lies above it. The click
    // must not reach the featured level and open its window.
    Driver::MoveTo(featured.m_ThumbnailButton->GetElement().PixelRect().Center());
    Driver::Press();
    Driver::Release();
    EXPECT_EQ(OpenPanels(), (Names{"MainMenuNew", "PauseMenu"}));
    Click("PauseMenu/Resume");
    TakeSounds();
    Click("FeaturedLevelPanel/BodyButton");
    EXPECT_EQ(TakeSounds(), Names{"ui_menu_select"});
    EXPECT_TRUE(Ui().m_WeeklyChallenges->IsActiveAndEnabled());
    EXPECT_FALSE(Menu().IsActiveAndEnabled());
    // The click above counts as viewing this id, so refreshing must now take the banner away.
    featured.RefreshNewBannerState("WC.7");
    EXPECT_FALSE(featured.m_NewBanner->IsActive());
}

TEST_F(MainMenuPanel, AnAccountRowAuthorizesOrTakesItBack) {
    SceneObject& object = SceneObject::Make("Account");
    // Stays off until the button and labels are in place, so that the row is never active with
    // empty fields.
    object.SetActive(false);
    auto& row = object.Add<SocialMediaSlot>();
    row.m_AuthorizeButton = MakeFromTemplate("templates/ui/button", &Ui().Object())->Get<Button>();
    row.m_AuthorizeButton->Object().name = "Authorize";
    for (auto* label : {&row.m_UsernameText, &row.m_StatusText, &row.m_AuthorizeButtonText})
        *label = MakeFromTemplate("templates/ui/version")->Get<Label>();
    object.SetActive(true);
    // The callback can only set the flag. When the second click clears it, the row itself must
    // have done so.
    row.Init([&row] { row.m_Authorized = true; });
    EXPECT_EQ(row.m_StatusText->Text(), "Status: " + GameUI::MarkupForYellow("Not Authorized"));
    for (const bool isAuthorized : {true, false}) {
        Click("Authorize");
        EXPECT_EQ(row.m_Authorized, isAuthorized);
    }
}

}  // namespace
