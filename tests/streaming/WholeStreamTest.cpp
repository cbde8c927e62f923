/*
 * Plays one streamer's evening as a single test, through the game's own widgets and a web service
 * whose answers the test can hold back and release. Each chapter builds on the state left by the
 * one before: the bridges sent in the third chapter are those that are run, muted and autoplayed
 * later, and the bridge drawn first is what the history must bring back. ASSERT guards the steps
 * that later lines depend on, and EXPECT lets the evening go on after a mismatch.
 */
#include <filesystem>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "bridge/edges/BridgeEdges.h"
#include "engine/core/Log.h"
#include "engine/platform/Window.h"
#include "game/build/GameStateBuild.h"
#include "level/Sandbox.h"
#include "progress/Profile.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchAutoSaves.h"
#include "tests/Story.h"
#include "tests/streaming/LiveStream.h"
#include "ui/GameUI.h"
#include "ui/settings/Panel_Settings.h"
#include "view/CameraInterpolate.h"

using namespace engine;

namespace {

class WholeStream : public LiveStream {
  protected:
    // Clicks as soon as the widget's window has stopped moving.
    void Click(const std::string& path) {
        // A failed ASSERT leaves just this method, so the test itself goes on with its next line.
        ASSERT_TRUE(RunUntil([&] { return CanClick(path) && !CameraInterpolate::IsActive(); }, 3.0))
            << path << ": " << Driver::GetClickFailureReason(path);
        // An empty text means that the click went through. Otherwise the comparison prints the
        // text.
        ASSERT_EQ(Driver::Click(path), "");
    }
};

// A whole evening: the streamer links the account, gets bridges, runs and mutes, uses autoplay and quits.
TEST_F(WholeStream, FromTheKeyToQuitting) {
    Story story;
    CHAPTER(story, "The streamer draws a bridge of his own.");
    using enum KeloTwitchSuggestionStatus;
    // Two drags, from x = 0 to 2 and from 2 to 4, so the second starts where the first ended.
    for (float x = 0.0f; x < 4.0f; x += 2.0f) Drag({x, 5.0f}, {x + 2.0f, 5.0f});
    const Bytes ownBridge = BridgeSave::SerializeBinary();

    CHAPTER(story, "The streamer enters the key and starts the stream.");
    service.SignIn("Streamer");
    GameUI::m_Instance->m_Settings->OpenTwitchSettings();
    Click("TwitchPanel/KeyInputField");
    Driver::Type(StreamRoutes::Key);
    Click("TwitchPanel/KeyLinkButton");
    service.Settle();
    Click("PopUpWarning/OkButton");
    EXPECT_EQ(Profile::m_TwitchUsername, StreamRoutes::Channel);
    using std::filesystem::perms;
    // The comparison is exact, so a single permission for the group or for others fails it.
    EXPECT_EQ(std::filesystem::status(KeloTwitch::GetCachedKeyPathAndFilename()).permissions(),
              perms::owner_read | perms::owner_write);
    Click("TwitchPanel/StartSessionButton");
    ASSERT_TRUE(PassUntil([&] { return !stream.levelHash.empty(); }));
    Click("Settings/OK");

    CHAPTER(story, "Viewers send three bridges, of which the first takes longest to download.");
    const std::string slow = stream.Submit("Ada", Road("Ada").SerializeBinary()).payload;
    // Cutting off the service's own address leaves the path, which is what Hold and Release take.
    const std::string slowPath = slow.substr(service.Address("").size());
    service.Hold(slowPath);
    stream.Submit("Bo", Truss("Bo").SerializeBinary(), 500);
    stream.Submit("Cy", Truss("Cy").SerializeBinary());
    Pull();
    EXPECT_EQ(ShownRows(), Names({"Bo", "Cy"}));
    service.Release(slowPath);
    service.Settle();
    // Bo, sent with 500, stays on top. Ada comes before Cy although her download ended last, so
    // the rows don't follow the downloads.
    ASSERT_EQ(ShownRows(), Names({"Bo", "Ada", "Cy"}));
    const auto suggestions = KeloTwitchSuggestions::m_Suggestions;
    // These indexes rely on the ASSERT above, which stops the test if the rows differ.
    const auto &bo = *suggestions[0], &ada = *suggestions[1], &cy = *suggestions[2];
    EXPECT_EQ(ada.m_BridgeSaveData.m_BridgeEdges.size(), 6u);
    EXPECT_EQ(Driver::TextOf("KeloTwitchMain/NotificationsButton"), "3");

    CHAPTER(story, "The streamer runs the bridge with bits, and mutes its author.");
    Click("KeloTwitchMain/NotificationsButton");
    Click("KeloTwitchBridge/LoadBridgeButton");
    EXPECT_EQ(bo.m_Status, VIEWED);
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 23);
    Click("TopBar/SimButton");
    Click("AuthorPanel/MuteButton");
    EXPECT_EQ(bo.m_Status, SIMULATED);
    // The author is muted while his bridge is still running. The run must count all the same.
    ASSERT_TRUE(PassUntil([&] { return !stream.accepted.empty(); }));
    EXPECT_EQ(bo.m_Status, PASSED);
    EXPECT_EQ(stream.banned, std::set<std::string>{"id/Bo"});
    EXPECT_EQ(ShownRows(), Names({"Ada", "Cy"}));

    CHAPTER(story, "The streamer returns to his own bridge.");
    Click("KeloTwitchMain/HistoryButton");
    Click("HistoryPanel/AutoSave");
    ASSERT_TRUE(RunUntil([] { return State() == GameState::BUILD; }));
    EXPECT_EQ(BridgeSave::SerializeBinary(), ownBridge);

    CHAPTER(story, "Autoplay runs the other two, in the order of their arrival.");
    Click("KeloTwitchMain/SettingsButton");
    Click("KeloTwitchMain/AutoPlayToggle");
    ASSERT_TRUE(RunUntil([] { return Bridge::IsSimulating(); }));
    Driver::RunFrames();
    // Cy's download arrived while Ada's was held, so autoplay takes Cy first, although Ada's row
    // is above.
    EXPECT_EQ(KeloTwitch::m_LastLoadedSuggestion.get(), &cy);
    EXPECT_EQ(Driver::TextOf("AutoPlayPanel/Title"), "Bridge 1 of 2");
    ASSERT_TRUE(PassUntil([&] { return ada.m_Status == FAILED; }, 60.0f));
    EXPECT_EQ(Driver::TextOf("AutoPlayPanel/Title"), "Bridge 2 of 2");
    // Bo and Cy were sent second and third. Ada's bridge failed, so hers is missing here.
    EXPECT_EQ(stream.accepted, Names({"s2", "s3"}));
    EXPECT_EQ(KeloTwitchAutoSaves::m_Saves.size(), 1u);

    CHAPTER(story, "The game waits with its end until the service has stopped the stream.");
    Sandbox::m_UnsavedChanges = false;
    service.Hold("stream/stop");
    engine::Window::Quit();
    EXPECT_FALSE(KeloTwitch::m_StreamStarted);
    // Gives the game time to end too early while the answer to the stop is still held.
    service.Settle();
    EXPECT_FALSE(engine::Window::IsEnding());
    service.Release("stream/stop");
    EXPECT_TRUE(service.SettleUntil([] { return engine::Window::IsEnding(); }));
    EXPECT_FALSE(stream.isLive);

    CHAPTER(story, "The key is neither in the log nor sent to other addresses.");
    EXPECT_EQ(TakeLogged(StreamRoutes::Key), 0);
    for (const WebService::Request& request : service.Requests()) {
        const bool hasKey = request.authorization == std::string("Bearer ") + StreamRoutes::Key;
        // Works both ways: requests to the stream's addresses must carry the key, and others must
        // not.
        EXPECT_EQ(hasKey, request.target.starts_with(WebService::Stream)) << request.Line();
    }
}

}  // namespace
