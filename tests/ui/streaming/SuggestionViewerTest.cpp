/*
 * Looks at suggested bridges in the viewer window, loads them over the streamer's own bridge and
 * runs them with autoplay. Suggestions are made first, then opened from the list or the
 * notification, and the tests compare the shown name, the sounds, the bridge in the level and the
 * autosaves. KeloTwitch::m_LastLoadedSuggestion links these parts: it tells whose bridge is in the
 * level, and so whether that bridge is worth an autosave. The window opens some frames after the
 * click, because it waits for its picture.
 */
#include "bridge/Budget.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "streaming/KeloTwitchAutoPlay.h"
#include "streaming/KeloTwitchAutoSaves.h"
#include "streaming/KeloTwitchBans.h"
#include "tests/ui/streaming/Streamer.h"
#include "ui/menus/ActivePanels.h"
#include "ui/streaming/Panel_KeloTwitchAuthor.h"
#include "ui/streaming/Panel_KeloTwitchAutoPlay.h"
#include "ui/streaming/Panel_KeloTwitchBridge.h"
#include "ui/streaming/Panel_KeloTwitchMain_History.h"

using namespace engine;

namespace {

// Panel_KeloTwitchBridge, the window in which a streamer looks at suggested bridges, loads or discards them.
class SuggestionViewer : public Streamer {
  protected:
    static Panel_KeloTwitchBridge& Viewer() { return *Ui().m_KeloTwitchBridge; }
    static std::string ShownViewer() {
        return Viewer().IsActiveAndEnabled() ? Viewer().m_UserName->Text() : "closed";
    }
    // Counts how many edges the bridge in the level lacks compared with the whole one. The sizes
    // are unsigned, so the present bridge may not have more edges than the whole, or the result
    // wraps to a huge number.
    static size_t MissingEdges(const BridgeSaveData& whole) {
        return whole.m_BridgeEdges.size() - BridgeSave::Serialize().m_BridgeEdges.size();
    }
    // Three frames give the picture time to be made. The ASSERT leaves this helper but not the
    // test that called it.
    static void Open(const std::string& viewer) {
        Click("SuggestionsButton");
        Click("Suggestion_" + viewer);
        Driver::RunFrames(3);
        ASSERT_EQ(ShownViewer(), viewer);
    }
    static void Load(const std::string& viewer) {
        Open(viewer);
        Click("LoadBridgeButton");
        EXPECT_EQ(ShownViewer(), "closed");
    }
};

TEST_F(SuggestionViewer, StepsThroughTheListAndThinsItOut) {
    // Suggestions that were viewed are sorted, with the newest first.
    for (const char* viewer : {"Ada", "Troll", "Troll", "Bob", "Cy"}) {
        const SuggestionPtr suggestion = Suggest(viewer);
        suggestion->SetStatus(KeloTwitchSuggestionStatus::VIEWED);
        // The status has to be set first, as the place in the list depends on it.
        KeloTwitchSuggestions::UpdateSuggestionPositionInList(suggestion);
    }
    // Di's suggestion is the one not viewed yet, so the notification opens it.
    const SuggestionPtr newest = Suggest("Di");
    // A budget of 100 is less than the bridge costs, which turns the cost red. Without a limit it
    // is green further down.
    Budget::m_CashBudget = 100;
    Driver::RunFrames();

    TakeSounds();
    Click("NotificationsButton");
    Driver::RunFrames();
    EXPECT_EQ(ShownViewer(), "closed");
    Driver::RunFrames();
    EXPECT_EQ(ShownViewer(), "Di");
    EXPECT_TRUE(Viewer().m_BuildPreviewImage->m_Picture) << "the window has to wait for its picture";
    EXPECT_TRUE(ActivePanels::IsTopPanel(Viewer().Object()));
    EXPECT_TRUE(Ui().m_ScreenDuck->IsActive());
    EXPECT_EQ(Viewer().m_BridgeCostText->m_Color, GameUI::BudgetTextRed());
    // The suggestion counts as viewed one frame after the window has appeared.
    Driver::RunFrames();
    EXPECT_TRUE(newest->HasBeenViewed());
    EXPECT_FALSE(CanClick("PrevSuggestion"));
    EXPECT_EQ(TakeSounds(), Names{"ui_window_open"});

    Budget::m_CashBudget = Budget::UNLIMITED_CASH_BUDGET;
    // The list starts as Di, Cy, Bob, Troll, Troll, Ada. Skipping Di keeps her, discarding Cy
    // leads to Bob, and muting Troll drops both of his, so Ada follows. She is the last, so
    // discarding her closes the window, and Di and Bob remain.
    const struct {
        const char *button, *viewer, *sound;
    } steps[] = {{"NextSuggestion", "Cy", "ui_nextLevel"},
                 {"PrevSuggestion", "Di", "ui_previousLevel"},
                 {"SkipSuggestionButton", "Cy", "ui_menu_select"},
                 {"DiscardSuggestionButton", "Bob", "ui_menu_select"},
                 {"NextSuggestion", "Troll", "ui_nextLevel"},
                 {"KeloTwitchBridge/MuteButton", "Ada", "ui_menu_select"},
                 {"DiscardSuggestionButton", "closed", "ui_menu_cancel"}};
    for (const auto& step : steps) {
        Click(step.button);
        EXPECT_EQ(ShownViewer(), step.viewer) << step.button;
        EXPECT_EQ(TakeSounds(), Names{step.sound}) << step.button;
    }
    EXPECT_EQ(Viewer().m_BridgeCostText->m_Color, GameUI::BudgetTextGreen());
    EXPECT_EQ(ListedViewers(), (Names{"Di", "Bob"}));
    EXPECT_TRUE(ActivePanels::None());
    EXPECT_FALSE(Ui().m_ScreenDuck->IsActive());

    Open("Bob");
    Driver::PressKey(KeyCode::Escape);
    EXPECT_TRUE(ActivePanels::None());
    Open("Bob");
    // The list is emptied behind the open window, so the button has no suggestion left to discard
    // or to go on to.
    KeloTwitchSuggestions::DeleteAll();
    Click("DiscardSuggestionButton");
    EXPECT_EQ(ShownViewer(), "closed") << "the window has stayed open, although the list is empty";
}

TEST_F(SuggestionViewer, PutsTheOwnBridgeAsideOnce) {
    // The last number is how many edges the suggestion lacks compared with the streamer's own
    // bridge: one for Ada, two for Bob.
    Suggest("Ada", 0, 1), Suggest("Bob", 0, 2);
    Load("Ada");
    Load("Bob");
    EXPECT_EQ(MissingEdges(m_OwnBridge), 2u);
    EXPECT_EQ(KeloTwitchAutoSaves::m_Saves.size(), 1u)
        << "only her own bridge is saved, not an unchanged suggestion";

    // The picture of an earlier bridge hangs from the pointer, but stays on the screen.
    Click("HistoryButton");
    const Element& preview = *Window().m_HistoryPanel->m_PreviewRectTransform;
    // The preview isn't there at once. It appears two frames later, together with its picture.
    EXPECT_EQ(Driver::MoveOver("AutoSave"), "");
    EXPECT_FALSE(preview.IsActiveAndEnabled());
    Driver::RunFrames(2);
    EXPECT_TRUE(preview.IsActiveAndEnabled());
    EXPECT_TRUE(Window().m_HistoryPanel->m_Preview->m_Picture);
    EXPECT_LT(Distance(preview.Corners()[1], Input::PointerPosition()), 0.1f);
    // The window is sent beyond the lower right corner and comes back to the edge. There the
    // preview would stick out, so its right side is held at 1920, the width of the screen in
    // pixels.
    Window().m_PanelRectTransform->SetPosition({2000.0f, -2000.0f});
    Driver::RunFrames();
    EXPECT_EQ(Driver::MoveOver("AutoSave"), "");
    EXPECT_NEAR(preview.PixelRect().Max().x, 1920.0f, 0.1f);

    // A click on the autosave loads it, and no edge is missing any more.
    Click("AutoSave");
    EXPECT_EQ(MissingEdges(m_OwnBridge), 0u);
    GoTo(GameState::SIM);
    // Loading during a run leads back to building, which takes a while, hence the wait. Her own
    // bridge is in the level again, but equals the newest autosave and isn't saved twice.
    Load("Ada");
    ASSERT_TRUE(RunUntil([] { return State() == GameState::BUILD; }));
    EXPECT_EQ(MissingEdges(m_OwnBridge), 1u);
    EXPECT_EQ(KeloTwitch::m_LastLoadedSuggestion->m_Username, "Ada");
    EXPECT_EQ(KeloTwitchAutoSaves::m_Saves.size(), 1u) << "her own bridge is the newest one there already";
    EXPECT_FALSE(preview.IsActiveAndEnabled());

    // Empty bridges fill the list up to its limit, which leaves the streamer's own as the oldest.
    while (KeloTwitchAutoSaves::m_Saves.size() < KeloTwitchAutoSaves::MAX_SAVES)
        KeloTwitchAutoSaves::Create({});
    const auto oldest = KeloTwitchAutoSaves::GetOldestAutoSave();
    // Ada's unchanged bridge would not be saved. With no suggestion noted, it counts as the
    // streamer's own, and it differs from the empty one saved last, so it is saved and pushes out
    // the oldest.
    KeloTwitch::m_LastLoadedSuggestion = nullptr;
    Viewer().MaybeAutoSaveCurrentBridge();
    EXPECT_EQ(KeloTwitchAutoSaves::m_Saves.size(), KeloTwitchAutoSaves::MAX_SAVES);
    EXPECT_NE(KeloTwitchAutoSaves::GetOldestAutoSave(), oldest);
}

TEST_F(SuggestionViewer, AuthorBoxAndStripAccompanyAutoplay) {
    const SuggestionPtr first = Suggest("Ada", 0, 1);
    Suggest("Bob", 0, 2), Suggest("Cy", 0, 3);
    Panel_KeloTwitchAuthor& author = *Window().m_AuthorPanel;
    KeloTwitchAutoPlay::Start(first);
    Driver::RunFrames();
    // Autoplay has started, but its strip stays hidden while the level is still being built.
    EXPECT_FALSE(Window().m_AutoPlayPanel->IsActiveAndEnabled());
    GoTo(GameState::SIM);
    author.SetCurrentSuggestion(first);
    author.Object().SetActive(true);
    Driver::RunFrames();
    EXPECT_EQ(author.m_Author->Text(), "Design by Ada");

    // The pull starts on the mute button and moves the whole box. Its release must not mute Ada.
    Pull("AuthorPanel/MuteButton", {100.0f, -50.0f});
    Driver::Release();
    EXPECT_TRUE(KeloTwitchBans::m_Bans.empty()) << "the end of a drag is no click";
    // Dragged upwards too far, the box stops at the edge of the screen.
    Pull("AuthorPanel", {0.0f, 500.0f});
    Driver::Release();
    // The 100 units to the right come from the first drag. The second went straight up and ended
    // m_VerticalBuffer below the edge.
    EXPECT_LT(Distance(Saved(Profile::m_TwitchAuthorPanelPos), {100.0f, -author.m_VerticalBuffer}), 0.01f);
    Click("AuthorPanel/MuteButton");
    EXPECT_TRUE(first->m_Muted);
    Pull("AuthorPanel", {10.0f, 0.0f});
    // The box is hidden in the middle of a drag, so the release reaches a box that is gone. It
    // must not go on counting as moving.
    author.Object().SetActive(false);
    Driver::Release();
    EXPECT_FALSE(author.IsMoving());

    // Next leads from Ada to Bob, and muting Bob leads to Cy. Ada was muted in her box before, so
    // Cy alone stays listed.
    for (const auto& [button, next] : {std::pair("NextButton", "Bob"), {"MuteButton", "Cy"}}) {
        const std::string path = std::string("AutoPlayPanel/") + button;
        // The strip's buttons can't be clicked at all times, so each round waits for its own.
        ASSERT_TRUE(RunUntil([&] { return CanClick(path); }));
        EXPECT_EQ(Driver::TextOf("AutoPlayPanel/Title"), KeloTwitchAutoPlay::GetTitleText());
        Click(path);
        EXPECT_EQ(KeloTwitch::m_LastLoadedSuggestion->m_Username, next);
    }
    EXPECT_EQ(ListedViewers(), Names{"Cy"});

    Open("Cy");
    // While autoplay runs, a suggestion can be looked at and loaded, but not discarded. Loading it
    // by hand ends autoplay.
    EXPECT_FALSE(CanClick("DiscardSuggestionButton"));
    Click("LoadBridgeButton");
    EXPECT_FALSE(KeloTwitchAutoPlay::m_Running);
    EXPECT_FALSE(Window().m_AutoPlayPanel->IsActiveAndEnabled());
}

}  // namespace
