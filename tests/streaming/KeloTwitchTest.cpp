/*
 * Checks the parts of `KeloTwitch` that need no web service: which runs count for the last loaded
 * suggestion, the question before leaving a level, and the key kept on disk. The tests set its
 * static state directly.
 */
#include "streaming/KeloTwitch.h"

#include "engine/core/Files.h"
#include "progress/Profile.h"
#include "tests/ui/UiScene.h"
#include "ui/popups/PopUpMessage.h"

using namespace engine;
using enum KeloTwitchSuggestionStatus;

using Stream = UiScene;

// The result of a run only counts for a viewer if the streamer hasn't changed the viewer's bridge.
TEST_F(Stream, ARunCountsForAViewerOnlyWithTheViewersBridge) {
    // Without a loaded suggestion there is nothing to compare or mark, and both calls must cope
    // with that.
    EXPECT_FALSE(KeloTwitch::SetStatusForLastLoadedSuggestion(PASSED, ""));
    EXPECT_FALSE(KeloTwitch::BridgeForSimulationMatchesLastSuggestion());

    const auto suggestion = KeloTwitch::m_LastLoadedSuggestion = std::make_shared<KeloTwitchSuggestion>();
    suggestion->m_BridgeHash = "theirs";
    // The hash differs from "theirs", so neither the run nor its result may touch the status.
    KeloTwitch::MarkLastLoadedSuggestionAsSimulated("changed");
    EXPECT_FALSE(KeloTwitch::SetStatusForLastLoadedSuggestion(PASSED, "changed"));
    EXPECT_EQ(suggestion->m_Status, UNVIEWED);

    KeloTwitch::MarkLastLoadedSuggestionAsSimulated("theirs");
    EXPECT_EQ(suggestion->m_Status, SIMULATED);
    // A failure is stored although the call returns false; only the pass below returns true.
    // Simulating again must not turn FAILED back into SIMULATED.
    EXPECT_FALSE(KeloTwitch::SetStatusForLastLoadedSuggestion(FAILED, "theirs"));
    KeloTwitch::MarkLastLoadedSuggestionAsSimulated("theirs");
    EXPECT_EQ(suggestion->m_Status, FAILED);
    EXPECT_TRUE(KeloTwitch::SetStatusForLastLoadedSuggestion(PASSED, "theirs"));
}

TEST_F(Stream, LeavingALevelIsConfirmedUnlessThePlayerHasHadEnoughOfThat) {
    int left = 0;
    KeloTwitch::ConfirmLeaveLevel([&] { left++; });
    Driver::RunFrames();
    EXPECT_EQ(left, 0);
    EXPECT_EQ(Driver::Click("PopUpMessage/OkButton"), "");
    EXPECT_EQ(left, 1);

    // With this category in the profile, the action runs at once, without a popup.
    Profile::m_NeverShowAgain.insert(PopUpWarningCategory::UNSEEN_NOTIFICATIONS);
    KeloTwitch::ConfirmLeaveLevel([&] { left++; });
    EXPECT_EQ(left, 2);
    EXPECT_FALSE(PopUpMessage::IsActive());
}

// The key is kept in a file, so that the streamer has to enter it only once.
TEST_F(Stream, TheKeptKeyLinksTheAccountUntilItIsDeleted) {
    ASSERT_TRUE(CreateFolder(PersistentPath("")));
    ASSERT_TRUE(WriteTextFile(PersistentPath("ti.token"), "key\n"));
    KeloTwitch::LoadCachedKey();
    EXPECT_TRUE(KeloTwitch::m_Authorized);

    KeloTwitch::DeAuthorize();
    KeloTwitch::DeleteCachedToken();
    // Loading again shows that the file is really gone, as a key found here would link the account
    // again.
    KeloTwitch::LoadCachedKey();
    EXPECT_FALSE(KeloTwitch::m_Authorized);
}
