/*
 * Plays one streamer's story against a simulated web service: she pastes keys, links her channel,
 * starts and stops the stream, unlinks, and at last links offline. The chapters build on each
 * other, since the sign-in, the stored key and the state of the stream carry over. Requests stay
 * open until service.Settle(), so checks before that call see the waiting state and checks after
 * it see the result. Each warning is acknowledged before the story goes on.
 */
#include "engine/core/Files.h"
#include "engine/platform/Window.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/Localize.h"
#include "online/client/TnManager.h"
#include "streaming/KeloTwitch.h"
#include "tests/Story.h"
#include "tests/online/service/StreamRoutes.h"
#include "tests/ui/menus/Menus.h"
#include "ui/settings/Panel_Settings.h"
#include "ui/streaming/Panel_SettingsTwitch.h"

using namespace engine;

namespace {

// The settings' tab in which a streamer links her channel with a key, and starts and ends the stream.
class StreamingAccount : public Menus {
  protected:
    static Panel_SettingsTwitch& Tab() { return *Ui().m_Settings->m_TwitchPanel; }
    // Empty if there is no key file, which is how the story checks that nothing was stored or that
    // the key was forgotten.
    static std::optional<std::string> StoredKey() {
        return ReadTextFile(KeloTwitch::GetCachedKeyPathAndFilename());
    }
    static void OpenTab() {
        Ui().m_Settings->OpenTwitchSettings();
        Settle();
    }
    static void Paste(const std::string& text) {
        engine::Window::SetClipboardText(text);
        EXPECT_EQ(Driver::Click("KeyInputField", 1), "");  // the right button pastes
    }
    // Returns without waiting for the service, so a caller can look at the tab while the request
    // is under way.
    static void Link(const std::string& key) {
        Paste(key);
        Click("KeyLinkButton");
    }
    // Compares the whole localized text, so another warning in the same window fails the test, and
    // then closes it.
    static void Acknowledge(std::string_view key) {
        EXPECT_EQ(TextOf("PopUpWarning"), Localize::Get(key));
        Click("PopUpWarning/OkButton");
    }
};

TEST_F(StreamingAccount, LinksStartsAndUnlinks) {
    Story story;
    CHAPTER(story, "A pasted key is cut to 100 letters.");
    WebService service;
    const StreamRoutes& stream = service.GetRoutes<StreamRoutes>();
    const std::string key = StreamRoutes::Key;
    OpenTab();
    TakeSounds();
    Driver::MoveTo(Tab().m_URL->GetElement().PixelRect().Center());
    Driver::RunFrames(3);
    EXPECT_TRUE(Tab().m_URL->Text().starts_with("<u>"));
    // The pointer rests on the link for three frames, but the sound comes once.
    EXPECT_EQ(TakeSounds(), Names{"ui_menu_hover"});
    // In UTF-8 the ä takes two bytes, so the text that is kept has 100 letters in 101 bytes. The
    // limit counts letters and doesn't cut one in half.
    Paste(std::string(99, 'x') + "äöü");  // 100 letters fit
    EXPECT_EQ(Tab().m_KeyInputField->Text(), std::string(99, 'x') + "ä");

    CHAPTER(story, "No key is accepted without a sign-in, and no wrong one.");
    Link(key);
    Acknowledge("WARN_KELOTWITCH_AUTH");
    service.SignIn("Ada");
    // A key of blanks is refused at once. The wrong key below needs the service's answer, hence
    // the Settle.
    Link("   ");
    Acknowledge("WARN_KELOTWITCH_PASTE_KEY");
    Link("a wrong key");
    service.Settle();
    Acknowledge("WARN_KELOTWITCH_LINK_FAIL");
    EXPECT_EQ(TakeLogged("Twitch integration failed to enable: "), 1);
    EXPECT_FALSE(KeloTwitch::m_Authorized);
    EXPECT_FALSE(StoredKey());

    CHAPTER(story, "The right key is linked while the settings are closed.");
    // The answer has to be held back before the key is sent. Otherwise the linking might be over
    // before the settings are closed and opened again.
    service.Hold("link");
    // The blanks around the key are dropped: the stored key is compared without them.
    Link(" " + key + " ");
    Click("Settings/Cancel");
    OpenTab();
    EXPECT_TRUE(Tab().m_LinkingAnimation->IsActiveInTree());
    // The reopened tab still knows of the request and keeps the button locked, so no second one
    // can be sent meanwhile.
    EXPECT_FALSE(CanClick("KeyLinkButton"));
    service.Release("link");
    service.Settle();
    Acknowledge("WARN_KELOTWITCH_LINK_SUCCESS");
    EXPECT_EQ(StoredKey(), key);
    EXPECT_EQ(Tab().m_KeyInputField->Text(), "");
    EXPECT_FALSE(CanClick("KeyInputField"));

    CHAPTER(story, "The stream starts and stops.");
    Click("StartSessionButton");
    EXPECT_TRUE(Tab().m_StartingSessionText->IsActiveAndEnabled());
    EXPECT_FALSE(CanClick("StartSessionButton"));
    service.Settle();
    EXPECT_TRUE(stream.isLive);
    EXPECT_EQ(TextOf("SessionActive"), GameUI::MarkupForYellow("Yes"));
    // The same button ends a running stream. It is clicked once more below, so that unlinking
    // finds a live stream to end.
    Click("StartSessionButton");
    service.Settle();
    EXPECT_FALSE(stream.isLive);
    Click("StartSessionButton");
    service.Settle();

    CHAPTER(story, "Unlinking ends the stream and forgets the key.");
    Click("EnableIntegrationButton");
    service.Settle();
    EXPECT_FALSE(stream.isLive);
    EXPECT_FALSE(KeloTwitch::m_Authorized);
    EXPECT_FALSE(StoredKey());
    EXPECT_FALSE(CanClick("StartSessionButton"));
    EXPECT_EQ(TextOf("TwitchUserName"), " [" + std::string(StreamRoutes::Channel) + "]");

    CHAPTER(story, "Offline, a key can't be checked, and is accepted as it is.");
    // No Settle follows from here on, as the key is taken without asking the service.
    TnManager::m_ForceOffline = true;
    Link("taken on trust");
    Acknowledge("WARN_KELOTWITCH_LINK_SUCCESS");
    EXPECT_EQ(StoredKey(), "taken on trust");
    EXPECT_EQ(TakeLogged(key), 0);  // the key is a secret
}

}  // namespace
