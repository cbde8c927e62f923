/*
 * Drives the streamer's window as a player would, by pulling, clicking and turning the wheel, and
 * compares what it shows with the profile and with the lists of suggestions, bans and autosaves.
 * The fixture adds helpers for the window's frame to those of Streamer. Many steps run frames
 * before they look, because the window takes up changed data when a frame runs.
 * KeloTwitch::m_CanUseBits and the Profile fields are static, so the order of the steps within a
 * test matters.
 */
#include "engine/text/Texts.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/InterfaceCheck.h"
#include "engine/ui/controls/ScrollView.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/Toggle.h"
#include "streaming/KeloTwitchAutoSaves.h"
#include "streaming/KeloTwitchBans.h"
#include "tests/online/service/StreamRoutes.h"
#include "tests/ui/streaming/Streamer.h"
#include "ui/streaming/Panel_KeloTwitchMain_BanList.h"
#include "ui/streaming/Panel_KeloTwitchMain_Settings.h"

using namespace engine;

namespace {

// Panel_KeloTwitchMain, the streamer's window with suggestions, options, muted viewers and earlier bridges.
class StreamerWindow : public Streamer {
  protected:
    static Element& Frame() { return *Window().m_PanelRectTransform; }
    // A place has y = 0 at the upper edge of the screen and falls below zero further down. Its x
    // counts from the middle.
    static void ExpectPlace(Vector2 place) { EXPECT_LT(Distance(Frame().Position(), place), 0.01f); }
    // Positive units pull the lower edge down and make the window taller, negative ones make it
    // lower. Pull leaves the button held, so the resizing can be seen before Release ends it.
    static void Resize(float units) {
        Pull("ResizeButton", {0.0f, -units});
        EXPECT_TRUE(Window().IsResizingPanel());
        Driver::Release();
    }
};

TEST_F(StreamerWindow, IsDraggedResizedAndCollapsedWithinTheScreen) {
    // At y = 33.6 the window would stick out above the screen. One frame brings it back to 0,
    // while x keeps its half unit.
    Frame().SetPosition({-400.5f, 33.6f});
    Driver::RunFrames();
    ExpectPlace({-400.5f, 0.0f});

    Pull("HeaderButton", {200.0f, -100.0f});
    EXPECT_TRUE(Window().IsMoving());
    Driver::Release();
    // A click on the header collapses the window, as seen further down, and this button can't be
    // clicked then. That it can be clicked here shows that the release didn't collapse anything.
    EXPECT_TRUE(CanClick("SuggestionsButton")) << "the end of a drag is no click";
    ExpectPlace({-200.5f, -100.0f});
    EXPECT_TRUE(Window().IsHovering());
    EXPECT_EQ(Saved(Profile::m_TwitchStreamerWindowPos), Frame().Position());

    Resize(60.0f);
    // 60 units more give 355, so the window was 295 high. The next pull would leave 355 - 200 =
    // 155, and is stopped at m_MinHeight.
    EXPECT_NEAR(Saved(Profile::m_TwitchStreamerWindowHeight), 355.0f, 0.01f);
    Resize(-200.0f);
    EXPECT_EQ(Frame().Size().y, Window().m_MinHeight);
    KeloTwitch::m_CanUseBits = true;
    // The window stands at the minimum without bits. A frame alone, without a pull, has to bring
    // it to the one with bits.
    Driver::RunFrames();
    EXPECT_EQ(Frame().Size().y, Window().m_MinHeightWithBits);
    Resize(500.0f);
    // The upper edge is at -100, which leaves 720 - 100 = 620 units.
    EXPECT_NEAR(Frame().Size().y, 620.0f, 0.01f) << "down to the lower edge of the screen";

    Click("HeaderButton");
    EXPECT_FALSE(CanClick("SuggestionsButton"));
    EXPECT_FALSE(CanClick("ResizeButton"));
    EXPECT_TRUE(Saved(Profile::m_TwitchStreamerWindowCollapsed));
    // This pull goes far beyond the lower right corner. The window is stopped with its right edge
    // at the screen's, so its middle lies half a width left of 640.
    Pull("HeaderButton", {2000.0f, -2000.0f});
    Driver::Release();
    const float right = 640.0f - Window().m_DefaultWidth / 2.0f;  // the screen is 1280 units wide
    ExpectPlace({right, 48.0f - 720.0f});  // 720 units high; the header's 48 stay in sight
    // Expanded at y = -672, the window would reach below the screen. It moves up until its lower
    // edge fits: -720 + 620 = -100.
    Click("MinMaxButton");
    EXPECT_NEAR(Frame().Size().y, 620.0f, 0.01f);
    ExpectPlace({right, -100.0f});
    // One sound belongs to the collapse and one to the expansion. The drags and resizes between
    // them add none.
    EXPECT_EQ(TakeSounds(), (Names{"ui_menubar_gen_off", "ui_menubar_gen_on"}));
}

TEST_F(StreamerWindow, CountsUnseenBridgesAndShowsTheirBits) {
    const SuggestionPtr first = Suggest("Ada");
    const Image& indicator = *Window().m_BitsIndicatorImage;
    Driver::RunFrames();
    EXPECT_FALSE(indicator.IsActiveAndEnabled());
    // The picture changes with the number of bits that were given.
    for (const auto& [bits, sprite] : {std::pair(99, 4u), {100, 3u}, {1000, 2u}, {5000, 1u}, {10000, 0u}}) {
        // The sprites run from the highest step to the lowest, so index 0 belongs to 10000 bits. A
        // step includes its limit: 99 bits still show sprite 4, 100 show sprite 3.
        first->m_NumBitsUsed = bits;
        Driver::RunFrames();
        EXPECT_TRUE(indicator.IsActiveAndEnabled()) << bits;
        EXPECT_EQ(indicator.m_Picture, Window().m_BitsSpritesHighToLow[sprite]) << bits;
    }

    // These 98 and Ada make 99, the last count shown as it is. Zoe's suggestion is the hundredth.
    for (int i = 1; i < 99; i++) Suggest("Viewer" + std::to_string(i));
    Driver::RunFrames();
    EXPECT_EQ(Driver::TextOf("NotificationsButton"), "99");
    Suggest("Zoe");
    Driver::RunFrames();
    EXPECT_EQ(Driver::TextOf("NotificationsButton"), "99+");

    // The camera can't be moved while the list scrolls. A click or another tab ends that.
    Click("SuggestionsButton");
    for (const char* button : {"SuggestionsButton", "HistoryButton"}) {
        Window().m_SuggestionsPanel->m_ScrollRect->WheelTurned(-1.0f);
        Driver::RunFrames(2);
        EXPECT_TRUE(Window().IsDraggingScrollbar());
        // The first button belongs to the tab that is open already, so the list is still there to
        // be scrolled in the second round.
        Click(button);
        EXPECT_FALSE(Window().IsDraggingScrollbar());
    }

    Click("SuggestionsButton");
    Click("RemoveAllButton");
    Click("PopUpMessage/CancelButton");
    EXPECT_EQ(ListedViewers().size(), 100u);
    Click("RemoveAllButton");
    Click("PopUpMessage/OkButton");
    EXPECT_EQ(ListedViewers(), Names{});
    EXPECT_FALSE(CanClick("NotificationsButton"));
    EXPECT_TRUE(Window().m_SuggestionsPanel->m_NoItemsMessage->IsActiveInTree());
}

TEST_F(StreamerWindow, KeepsTheSuggestionsOfTwoLevelsThatWereLeft) {
    // Opens a level and returns the viewers listed there after a frame. At each stop the list for
    // autoplay must be as long as the shown one.
    const auto open = [](const std::string& level) {
        OpenLevel(level);
        Driver::RunFrames();
        EXPECT_EQ(KeloTwitchSuggestions::m_AutoplaySuggestions.size(), ListedViewers().size());
        return ListedViewers();
    };
    Suggest("Ada"), Suggest("Bob", 500), Suggest("Cy");
    // Gone is deleted before the level is left and must not come back. Cy is muted at that moment,
    // but does come back, as the ban is lifted before the return.
    KeloTwitchSuggestions::Delete(Suggest("Gone"));
    KeloTwitchBans::MutePlayer("Cy", "id/Cy");
    EXPECT_EQ(open("1-04"), Names{});
    KeloTwitchBans::UnBanPlayer("id/Cy");
    Suggest("Di");
    EXPECT_EQ(open("1-05"), Names{});
    // Bob stands first for his 500 bits. Of the others, the newer one, Cy, comes before Ada.
    EXPECT_EQ(open("1-03"), (Names{"Bob", "Cy", "Ada"}))
        << "a level without suggestions doesn't count as one of the two";
    EXPECT_EQ(open("1-05"), Names{});
    // With Ed, three levels have been left with suggestions: 1-03, 1-04 and 1-05. Di's are still
    // there at 1-04, but those of 1-03 are gone.
    Suggest("Ed");
    EXPECT_EQ(open("1-04"), Names{"Di"});
    EXPECT_EQ(open("1-03"), Names{});
}

TEST_F(StreamerWindow, OptionsWriteTheProfile) {
    Panel_KeloTwitchMain_Settings& options = *Window().m_SettingsPanel;
    Window().SetHeight(600.0f);
    Driver::RunFrames(2);
    EXPECT_FALSE(CanClick("BitsEnabledToggle"));
    EXPECT_FALSE(CanClick("BitsMandatoryToggle"));
    // Autoplay is off at first, so the toggle is half transparent and a click leaves the setting
    // at true. Once autoplay is on, the same click has to change it in the loop below.
    EXPECT_EQ(options.m_AutoAdvanceToggle->Object().Get<CanvasGroup>()->m_Alpha, 0.5f);
    Click("AutoAdvanceToggle");
    EXPECT_TRUE(Profile::m_TwitchAutoAdvance) << "without autoplay the toggle does nothing";

    // Only clicks write the settings and make a sound.
    TakeSounds();
    options.m_ModeratedToggle->SetOn(true);
    EXPECT_FALSE(Profile::m_TwitchModerated);
    EXPECT_EQ(TakeSounds(), Names{});
    // The toggle must agree with the profile again. Left on, it would be switched off by the click
    // in the loop, which writes the false that is there already.
    options.m_ModeratedToggle->SetOn(false);

    Click("AutoPlayToggle");
    EXPECT_TRUE(Saved(Profile::m_TwitchAutoPlay));
    EXPECT_EQ(TakeSounds(), Names{"ui_settings_toggle"});
    KeloTwitch::m_CanUseBits = true;
    Driver::RunFrames(2);
    for (const auto& [toggle, setting] :
         {std::pair("AllowSuggestionsToggle", &Profile::m_TwitchAllowSuggestions),
          {"AutoAdvanceToggle", &Profile::m_TwitchAutoAdvance},
          {"SubscribersOnlyToggle", &Profile::m_TwitchSuscribersOnly},
          {"ModeratedToggle", &Profile::m_TwitchModerated},
          {"BitsEnabledToggle", &Profile::m_TwitchBitsEnabled},
          {"BitsMandatoryToggle", &Profile::m_TwitchBitsMandatory}}) {
        // Comparing with the value before the click keeps the loop independent of each setting's
        // default.
        const bool before = *setting;
        Click(toggle);
        EXPECT_NE(*setting, before) << toggle;
    }

    Pull("CooldownSlider", {300.0f, 0.0f});
    EXPECT_TRUE(options.IsSliderScrolling());
    Driver::Release();
    EXPECT_FALSE(options.IsSliderScrolling());
    EXPECT_EQ(Profile::m_TwitchViewerCooldownSeconds, 60);
    // Halves are rounded to the even number.
    for (const auto& [value, seconds] : {std::pair(17.4f, 17), {17.5f, 18}, {18.5f, 18}}) {
        // Unlike SetOn above, a value set by code does reach the profile. 17.5 and 18.5 both give
        // 18, where rounding halves up would make 19 of the second.
        options.m_CooldownSlider->SetValue(value);
        EXPECT_EQ(Profile::m_TwitchViewerCooldownSeconds, seconds);
    }
    EXPECT_EQ(Driver::TextOf("CooldownPreview"), "Viewers wait 18 s");
    Click("HistoryButton");
    // Until here the live field was read. The stored value is compared after another tab has been
    // opened.
    EXPECT_EQ(Saved(Profile::m_TwitchViewerCooldownSeconds), 18);
}

TEST_F(StreamerWindow, EveryTabFitsInEveryLanguage) {
    const auto checkTabs = [] {
        for (const char* tab : {"SuggestionsButton", "SettingsButton", "BanListButton", "HistoryButton"}) {
            Click(tab);
            for (const std::string& language : Texts::Languages()) {
                Texts::SetLanguage(language);
                // The panels are told after the language has changed, and a frame follows, so that
                // CheckInterface sees the new texts in place. Faults of other panels are passed
                // over by looking for this window's name.
                GameUI::OnLanguageChanged();
                Driver::RunFrames();
                for (const std::string& fault : CheckInterface())
                    EXPECT_EQ(fault.find("KeloTwitchMain"), std::string::npos) << language << " " << fault;
            }
        }
    };
    Frame().SetPosition({0.0f, -80.0f});
    Window().SetHeight(Window().m_MinHeight);
    checkTabs();

    KeloTwitch::m_CanUseBits = true;
    // With its upper edge at -80 the window ends at -640, still within the 720 units of the
    // screen.
    Window().SetHeight(560.0f);
    // Forty wide letters and a six-digit number of bits strain the rows. The second round also has
    // a muted viewer and an earlier bridge to show.
    const std::string longName(40, 'W');
    Suggest(longName, 123456);
    KeloTwitchBans::MutePlayer(longName, "id/troll");
    KeloTwitchAutoSaves::Create(m_OwnBridge);
    checkTabs();
}

TEST_F(StreamerWindow, LetsMutedViewersBackIn) {
    WebService service;
    service.GetRoutes<StreamRoutes>();
    KeloTwitch::AuthorizeWithKey(StreamRoutes::Key);
    for (const std::string viewer : {"Ada", "Bob"}) {
        KeloTwitchBans::MutePlayer(viewer, "id/" + viewer);
        // The viewer is muted first, so the suggestion is marked as muted on arrival and stays out
        // of the list.
        EXPECT_TRUE(Suggest(viewer)->m_Muted);
    }
    EXPECT_EQ(ListedViewers(), Names{});

    Click("BanListButton");
    // Bob was muted last and stands at the top, so the first button found is his.
    Click("MutedViewer/RemoveButton");
    EXPECT_EQ(ListedViewers(), Names{"Bob"}) << "the newest stands first";
    Click("UnBanAllButton");
    Click("PopUpMessage/OkButton");
    // A single viewer is back right after the click. Letting everyone back in is checked once the
    // service has answered.
    service.Settle();
    Driver::RunFrames();
    EXPECT_EQ(ListedViewers(), (Names{"Bob", "Ada"}));
    EXPECT_TRUE(Window().m_BanListPanel->m_NoItemsMessage->IsActiveInTree());
}

}  // namespace
