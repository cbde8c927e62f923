/*
 * Changes settings for graphics, sound, language and screen with the pointer, and checks what
 * becomes of them after OK, after cancelling and after a restart. One fixture takes a snapshot of
 * the settings as a tuple, in which profile fields stand beside what really took effect, such as
 * the mixer's volumes. The other works on a pretended list of display modes and reads the mode
 * back from the screen. Both prepare the device in SetUp, before the test itself boots the game.
 * The helpers assume default settings in English, since toggles are flipped and list items are
 * found by their English names.
 */
#include <cmath>
#include <regex>

#include "bridge/Budget.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "engine/sound/Sound.h"
#include "engine/text/Texts.h"
#include "engine/ui/InterfaceCheck.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/Slider.h"
#include "foundation/Localize.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/ramps/Ramps.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "tests/ui/settings/SettingsWindow.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRampSpline.h"
#include "ui/settings/Panel_SettingsOther.h"
#include "view/audio/AudioMixerManager.h"

using namespace engine;

namespace {

using Sounds = std::vector<std::string>;
using Volumes = std::vector<int>;

// How loud the mixer plays all sounds, effects, music and the
// interface, as the settings (0 to 100) that lead to this.
Volumes MixerVolumes() {
    // Turns the mixer's decibels back into slider settings by trying: from 0 upwards, it takes the
    // first setting whose gain on the fader curve isn't below the mixer's value. With a slider at
    // 26, the settings 0 to 25 are too low and 26 is the answer. This needs a curve that rises,
    // and a mixer that knows the four names, because the value is dereferenced unchecked.
    Volumes volumes;
    for (const char* name : {"MasterVolume", "SFXVolume", "MusicVolume", "UIVolume"}) {
        const auto isTooLow = [&](int setting) {
            const float gain =
                AudioUtilites::Evaluate(AudioMixerManager::FaderCurve, static_cast<float>(setting) / 100.0f);
            return AudioUtilites::LinearToDecibel(gain) < *Sound::MixerValue(name);
        };
        // The search stops at 101, so a mixer louder than setting 100 allows shows up as a wrong
        // number and not as an endless loop.
        volumes.push_back(0);
        while (volumes.back() <= 100 && isTooLow(volumes.back())) volumes.back()++;
    }
    return volumes;
}

// Takes three lower-case Latin letters in a row as a sign of English. This suits only languages in
// another script, such as Russian; German would fail.
void ExpectNoEnglish() {
    for (const std::string& text : Driver::ShownTexts()) {
        // Names aren't translated.
        if (text == "Everything" || text == GameUI::m_Instance->m_Version->Text()) continue;
        // Tags go first, because their names are made of Latin letters as well.
        const std::string words = std::regex_replace(text, std::regex("<[^>]*>"), "");
        // "Road" is caught by its "oad", while "1280 x 720" passes.
        EXPECT_FALSE(std::regex_search(words, std::regex("[a-z]{3}"))) << text;
    }
}

// The settings' tabs for graphics, sound and the rest.
class SettingsTabs : public SettingsWindow {
  protected:
    // Leaves the window open, so that the caller decides how it is left. The toggles are flipped
    // and not set, so a second call gives the same result only if the first was undone.
    static void ChangeEverything() {
        Open("Graphics");
        for (const char* toggle : {"ColorBlindToggle", "ColorGradingToggle", "VehicleLightsToggle"})
            Click(toggle);
        Slide("MaxFps", 0.0f);
        Click("AudioTab");
        // 25.7 of 100, which is rounded to 26.
        for (const char* row : {"MasterVolume", "SFXVolume", "MusicVolume", "UIVolume"}) Slide(row, 0.257f);
        Click("OtherTab");
        for (const char* row : {"MouseWheelSpeed", "CameraRotateSpeed", "CameraPanSpeed"}) Slide(row, 0.5f);
        Click("Settings/LoadAutoSaveToggle");
        Choose("Pip", "Item 3: Large");
        Choose("PipLocation", "Item 1: Bottom left");
        Choose("Language", "Item 3: Deutsch");
    }
    // Frame rate, volumes and language are asked from the engine, the rest from the profile. One
    // comparison thus covers both what was stored and what was applied.
    static auto Values() {
        return std::tuple(Profile::m_ColorBlindModeOn, Profile::m_ColorGrading, Profile::m_VehicleLights,
                          engine::Window::FrameRate(), MixerVolumes(), Profile::m_MouseWheelSpeedNormalized,
                          Profile::m_CameraRotateSpeedNormalized, Profile::m_CameraPanSpeedNormalized,
                          Profile::m_AutomatiallyLoadAutoSave, Profile::m_PipOption,
                          Profile::m_PipOptionWithMouse, Profile::m_PipLocation, Texts::Language());
    }
    static void ExpectEverythingChanged() {
        // Volumes(4, 26) in round brackets means four times 26; in braces it would be the two
        // numbers 4 and 26. Choosing Large with the mouse changes the picture-in-picture option
        // for the mouse, and the other one stays Normal.
        EXPECT_EQ(Values(), std::tuple(true, false, false, 15, Volumes(4, 26), 0.5f, 0.5f, 0.5f, false,
                                       PipOption::Normal, PipOption::Large, PipLocation::BottomLeft, "de"));
    }
    void SetUp() override { Device::SetMemoryMegabytes(8000); }
};

// Resolution and full screen, on a display that offers these modes.
class ScreenModes : public SettingsWindow {
  protected:
    void SetUp() override {
        // The first two modes have the same size and differ only in the last number. The
        // resolution slider counts them as one size, so it has two positions, 0 and 1.
        Screen::PretendResolutions({{1280, 720, 50}, {1280, 720, 60}, {1920, 1080, 60}});
    }
    static auto Mode() { return std::tuple(Screen::Width(), Screen::Height(), Screen::IsFullScreen()); }
    // Ends with the new mode in force and the question whether to keep it still open. The caller
    // has to confirm, refuse or let the time run out.
    static void TryFullScreen() {
        Click("FullScreenToggle");
        Slide("Resolution", 1.0f);
        // A plain click without the wait in Leave, so that callers can measure the countdown from
        // here.
        Click("Settings/OK");
        EXPECT_EQ(Mode(), std::tuple(1920, 1080, true));
    }
};

}  // namespace

TEST_F(SettingsTabs, OkAppliesEverythingAndTheNextStartKnowsIt) {
    RunEarlierSession([] {
        BootIntoLevel();
        ChangeEverything();
        // Empties the list of sounds made while changing the settings, so that just those of OK
        // are left to compare.
        TakeSounds();
        Leave("OK");
        EXPECT_EQ(TakeSounds(), (Sounds{"ui_window_close", "ui_menu_accept"}));
        ExpectEverythingChanged();
    });
    BootIntoLevel();
    ExpectEverythingChanged();
}

TEST_F(SettingsTabs, EveryOtherWayOutForgetsEverything) {
    BootIntoLevel();
    const auto before = Values();
    const std::function<void()> waysOut[] = {
        [] { Click("Settings/Cancel"); },
        [] { Driver::PressKey(KeyCode::Escape); },
        [] {
            Driver::MoveTo({20.0f, 300.0f});  // beside the window
            Driver::Press();
            Driver::Release();
        },
    };
    // All ways out are tried in one session. Anything left over from one round would also spoil
    // the next, because ChangeEverything flips the toggles.
    for (const auto& leave : waysOut) {
        ChangeEverything();
        // The mixer follows the sliders while the window is still open, so leaving has to take the
        // volumes back actively.
        EXPECT_EQ(MixerVolumes(), Volumes(4, 26));
        leave();
        EXPECT_TRUE(Settings().IsActiveAndEnabled()) << "the window takes a moment to fade out";
        Driver::RunSeconds(0.3);
        EXPECT_TRUE(ActivePanels::None());
        EXPECT_EQ(Values(), before);
    }
    Open("Graphics");
    Leave("OK");
    EXPECT_EQ(Values(), before) << "the tabs must not keep what was cancelled";
}

TEST_F(SettingsTabs, AnOpenListTellsWhereItGoesOn) {
    BootIntoLevel();
    Open("Other");
    // Opens the list, notes whether the arrows for more above and more below are shown, and closes
    // it with Escape so that the next call can open it again.
    const auto arrows = [] {
        Click("Language/DropDown");
        Driver::RunFrames(2);
        const SceneObject& list = *Settings().Object().FindBelow("Dropdown List");
        const std::pair shown(list.FindBelow("MoreAbove")->IsActive(),
                              list.FindBelow("MoreBelow")->IsActive());
        Driver::PressKey(KeyCode::Escape);
        return shown;
    };
    EXPECT_EQ(arrows(), std::pair(false, true));
    Find<DropDown>("Language").SetValue(1);  // the list opens with the chosen language at its top
    EXPECT_EQ(arrows(), std::pair(true, true));
    // So far down that the list ends with what is shown: nothing more below.
    Find<DropDown>("Language").SetValue(10);
    EXPECT_EQ(arrows(), std::pair(true, false));
}

TEST_F(SettingsTabs, EscapeClosesAnOpenListBeforeTheWindow) {
    BootIntoLevel();
    Open("Other");
    Click("Language/DropDown");
    Driver::PressKey(KeyCode::Escape);
    // Waits as long as the window would need to fade out. If Escape had closed the window too, the
    // check for open panels would notice it now.
    Driver::RunSeconds(0.3);
    EXPECT_FALSE(Find<DropDown>("Language").IsOpen());
    EXPECT_FALSE(ActivePanels::None());
    Driver::PressKey(KeyCode::Escape);
    Driver::RunSeconds(0.3);
    EXPECT_TRUE(ActivePanels::None());
}

TEST_F(SettingsTabs, TheMainMenuKeepsItsEffectsSilentAndComesBack) {
    WriteProfileOfReturningPlayer();
    Boot();
    // 12.5 percent, which the slider can't show. The test doesn't touch that slider, yet OK writes
    // its 12 percent back.
    Profile::m_CameraPanSpeedNormalized = 0.125f;
    GameUI::m_Instance->m_MainMenuNew->Close(true);
    Open("Audio");
    // Rounded to the nearest whole percent: 99.7 is shown and played as 100.
    Find<Slider>("MasterVolume").SetValue(99.7f);
    Find<Slider>("SFXVolume").SetValue(70.0f);
    EXPECT_EQ(Driver::TextOf("MasterVolume/Preview"), "100%");
    // In the main menu the effects stay silent (0), whatever is set.
    EXPECT_EQ(MixerVolumes(), (Volumes{100, 0, 60, 80}));
    EXPECT_EQ(Driver::Click("SirenAudioToggle"), "");
    Leave("OK");
    EXPECT_FALSE(Profile::m_SirenAudioEnabled);
    EXPECT_EQ(MixerVolumes(), (Volumes{100, 0, 60, 80}));
    // The chosen volume is stored even though the mixer keeps the effects at 0 here.
    EXPECT_EQ(Profile::m_SFXVolume, 70);
    EXPECT_EQ(Profile::m_CameraPanSpeedNormalized, 0.12f);  // the slider has only whole percents
    EXPECT_TRUE(ActivePanels::IsTopPanel(GameUI::m_Instance->m_MainMenuNew->Object()));
}

TEST_F(SettingsTabs, TheResetsAskFirstAndDoNotWaitForOk) {
    RunEarlierSession([] {
        BootIntoLevel();
        // Gives the resets something to delete, and saves it to the files. Otherwise the checks
        // after the restart would pass even if the buttons did nothing.
        Profile::m_ViewedTipLocIds = {"TIP"};
        Profile::m_NeverShowAgain = {PopUpWarningCategory::APP_STORE_RATE};
        Campaign::m_CampaignProgress.m_State[CampaignWorlds::m_AllLevels[0]->m_Id].m_Status =
            CampaignLevelStatus::UNDER_BUDGET;
        ASSERT_TRUE(Profile::SaveCampaignProgress());
        ASSERT_TRUE(Profile::Save());
        Open("Other");
        Click("ResetCampaignProgress");
        // Escape refuses the question, and the progress must still be there.
        Driver::PressKey(KeyCode::Escape);
        EXPECT_FALSE(Campaign::m_CampaignProgress.m_State.empty());
        for (const char* button : {"ResetCampaignProgress", "ResetNotifications"}) {
            Click(button);
            Click("PopUpMessage/OkButton");
        }
        // Leaving with Cancel shows that the resets took effect when they were confirmed and
        // aren't undone with the other settings.
        Leave("Cancel");
    });
    Boot();
    EXPECT_FALSE(Campaign::m_CampaignProgress.HasCompletedLevel(CampaignWorlds::m_AllLevels[0]->m_Id));
    EXPECT_TRUE(Profile::m_ViewedTipLocIds.empty());
    EXPECT_TRUE(Profile::m_NeverShowAgain.empty());
}

TEST_F(SettingsTabs, EveryTabFitsEveryScreenInEveryLanguage) {
    WriteProfileOfReturningPlayer();
    Boot();
    // A narrow screen of 4:3 and a wide one of 21:9 (1680 / 720 = 2.33), so that texts are
    // squeezed in both directions.
    for (const auto& [width, height] : {std::pair(1024, 768), {1680, 720}}) {
        Screen::SetSize(width, height);
        Driver::RunSeconds(0.5);
        for (int language = 0; language < std::ssize(Texts::Languages()); language++) {
            // The assignment hands its value on, so the profile and the shown texts change to the
            // same language together.
            Localize::SwitchToLanguage(Profile::m_Language = static_cast<Language>(language));
            Click("MainMenuNew/SettingsMobileButton");
            Driver::RunSeconds(0.3);
            // Graphics comes last, so that its click really switches over from another tab.
            for (const std::string tab : {"Audio", "Controls", "Other", "Credits", "Graphics"}) {
                Click(tab + "Tab");
                EXPECT_TRUE(Settings().Object().FindBelow(tab + "Panel")->IsActive());
                for (const std::string& fault : CheckInterface()) ADD_FAILURE() << fault;
            }
            Leave("Cancel");
        }
    }
}

TEST_F(SettingsTabs, ANewLanguageReachesEveryTextOnTheScreen) {
    // Moments in the game, and how to get there from level 1-01.
    const std::pair<const char*, std::function<void()>> moments[] = {
        {"over budget", [] { Budget::m_CashBudget -= Budget::m_CashBudget / 3; }},
        {"level info", [] { GameUI::EnableLevelInfoPanel(); }},
        {"running", [] { StartRun(), GameUI::EnableLevelInfoPanel(); }},
        {"passed", [] { TryBridge(), Driver::RunSeconds(3.0); }},
        {"failed", [] { OpenLevel("2-01"), TryBridge(), Driver::RunSeconds(3.0); }},
        {"hydraulics", [] { OpenLevelWithBridge("Drawbridge"); }},
        {"editor", [] { OpenLevelWithBridge("Everything"), GoTo(GameState::SANDBOX); }},
        {"editor's panels",
         [] {
             OpenLevelWithBridge("Everything"), GoTo(GameState::SANDBOX);
             const GameUI& ui = *GameUI::m_Instance;
             // Relies on the level "Everything" having at least one ramp. The selected ramp gives
             // the panel for ramps something to show.
             SandboxSelectionSet::ForceSelection(Ramps::m_Ramps[0]->m_SandboxItem);
             ui.m_SandboxMenu->ActivateSandboxSubMenu(&ui.m_SandboxEditRampSpline->Object());
             ui.m_SandboxSettings->Object().SetActive(true);
             ui.m_SandboxResources->Object().SetActive(true);
         }},
    };
    Boot();
    for (const auto& [name, arrange] : moments) {
        // Back to English before the level is opened, so that its texts are first written in
        // English and the switch below has something to translate.
        Localize::SwitchToLanguage(Profile::m_Language = Language::ENGLISH);
        OpenLevelWithBridge("1-01");
        arrange();
        Driver::RunSeconds(0.5);
        Open("Other");
        // Chosen in the window while the moment is on the screen: texts that already exist have to
        // change, not just those created later.
        Choose("Language", "Item 9: Русский");
        Leave("OK");
        // Adds the moment's name to any failure that follows in this round.
        SCOPED_TRACE(name);
        ExpectNoEnglish();
        // Some moments leave a run going. It is stopped so that the next round starts from
        // building.
        if (State() == GameState::SIM) StopRun();
    }
}

TEST_F(SettingsTabs, ANewLanguageReachesTheMenusThatWereOpenBefore) {
    WriteProfileOfReturningPlayer();
    Boot();
    // Waits before the click until the previous panel has faded, and afterwards until the new one
    // is there.
    const auto enter = [](const std::string& entry) {
        Driver::RunSeconds(0.5);
        Click("MainMenuNew/" + entry);
        Driver::RunSeconds(0.5);
    };
    // Opens the campaign menu once in English and closes it again, so its texts are already
    // written when the language changes. The second visit below has to show them in Russian.
    enter("CampaignButton");
    Driver::PressKey(KeyCode::Escape);
    enter("SettingsMobileButton");
    Click("OtherTab");
    Choose("Language", "Item 9: Русский");
    Leave("OK");
    ExpectNoEnglish();
    enter("CampaignButton");
    ExpectNoEnglish();
}

TEST_F(SettingsTabs, ReplayQualitiesHaveThreeSteps) {
    using Other = Panel_SettingsOther;
    for (const auto quality :
         {AsyncCaptureQuality::LOW, AsyncCaptureQuality::MEDIUM, AsyncCaptureQuality::HIGH})
        EXPECT_EQ(Other::GetReplayQuality(Other::GetSliderValueFromReplayQuality(quality) + 0.9f), quality);
    // Beyond the three steps the quality falls back to medium, while the label stays empty.
    EXPECT_EQ(Other::GetReplayQuality(3.0f), AsyncCaptureQuality::MEDIUM);
    EXPECT_EQ(Other::GetReplayQualityLabel(2.0f), "High");
    EXPECT_EQ(Other::GetReplayQualityLabel(3.0f), "");
}

TEST_F(ScreenModes, ANewPlayerGetsAWindowThatFitsTheDisplay) {
    // Replaces the list from SetUp. The window takes neither the display's full 1920 x 1080 nor
    // 1680 x 1050, but 1600 x 900.
    Screen::PretendResolutions({{1280, 720, 60}, {1600, 900, 60}, {1680, 1050, 60}, {1920, 1080, 60}});
    Screen::SetSize(1920, 1080);
    Boot();
    EXPECT_EQ(Mode(), std::tuple(1600, 900, false));
}

TEST_F(ScreenModes, AConfirmedModeIsThatOfTheNextStart) {
    RunEarlierSession([] {
        BootIntoLevel();
        Open("Graphics");
        TryFullScreen();
        Click("PopUpVideoSettingsConfirm/OkButton");
        Driver::RunSeconds(11.0);  // longer than the 10 s in which the question can be answered
        EXPECT_TRUE(ActivePanels::None());
        EXPECT_EQ(Mode(), std::tuple(1920, 1080, true));
    });
    Boot();
    EXPECT_EQ(Mode(), std::tuple(1920, 1080, true));
}

TEST_F(ScreenModes, CancelAndTimeOutTakeTheModeBack) {
    BootIntoLevel();
    Open("Graphics");
    const std::function<void()> refusals[] = {
        [] { Click("PopUpVideoSettingsConfirm/CancelButton"); },
        [] { Driver::PressKey(KeyCode::Escape); },
        [] {
            // After 9.5 of 10 seconds the half second left is shown rounded up, as 1. Another 0.6
            // makes 10.1, and the time is over.
            Driver::RunSeconds(9.5);
            EXPECT_EQ(Driver::TextOf("TimerText"), "1");
            Driver::RunSeconds(0.6);
        },
    };
    for (const auto& refuse : refusals) {
        TryFullScreen();
        refuse();
        Driver::RunSeconds(0.3);
        // Besides the screen, the slider's text and the profile must have gone back. The next
        // round depends on this, because TryFullScreen flips the toggle.
        EXPECT_EQ(Mode(), std::tuple(1280, 720, false));
        EXPECT_EQ(Driver::TextOf("Resolution/Preview"), "1280 x 720");
        EXPECT_TRUE(ActivePanels::IsTopPanel(Settings().Object()));
        EXPECT_FALSE(Profile::m_FullScreen);
    }
}

TEST_F(ScreenModes, ASizeThatIsNotOfferedCountsAsTheLargest) {
    BootIntoLevel();
    // 800 x 600 isn't among the pretended modes, so applying it gives 1920 x 1080.
    Profile::m_ScreenWidth = 800;
    Profile::m_ScreenHeight = 600;
    Profile::ApplyResolution();
    EXPECT_EQ(Screen::Width(), 1920);
    Open("Graphics");
    EXPECT_EQ(Find<Slider>("Resolution").Max(), 1.0f);
    EXPECT_EQ(Driver::TextOf("Resolution/Preview"), "1920 x 1080");
    Click("FullScreenToggle");
    Click("Settings/OK");
    Click("PopUpVideoSettingsConfirm/CancelButton");
    // The refused full screen must not linger in the tab, or this second OK would bring the
    // question up again.
    Leave("OK");
    EXPECT_TRUE(ActivePanels::None()) << "nothing has changed, so nothing is to be confirmed";
}

TEST_F(ScreenModes, APhoneKeepsItsScreen) {
    // Has to come before the boot, so that the game starts as on a phone.
    Device::SetPhone(true);
    BootIntoLevel();
    Profile::m_ScreenWidth = 1920;
    Profile::m_ScreenHeight = 1080;
    Profile::ApplyResolution();
    // The size in the profile is ignored, and the screen keeps its width of 1280.
    EXPECT_EQ(Screen::Width(), 1280);
    EXPECT_TRUE(Profile::m_FullScreen);
    Open("Graphics");
    EXPECT_TRUE(Shows("Frame rate limit"));
    EXPECT_FALSE(Shows("Resolution"));
    EXPECT_FALSE(Shows("Full screen"));
    for (const std::string tab : {"Audio", "Other", "Graphics"}) {
        Click(tab + "Tab");
        // Comparing with an empty list, instead of asking whether it is empty, prints the faults
        // when the check fails.
        EXPECT_EQ(CheckFingertips(), std::vector<std::string>()) << tab;
    }
}
