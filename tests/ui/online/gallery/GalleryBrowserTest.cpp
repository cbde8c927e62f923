/*
 * Works the gallery from outside with clicks, keys and typed text, and checks what it shows, what
 * it asks the service for and what it lets go of. Each test prepares entries or a reply before it
 * opens the gallery, because opening starts the first search. The helpers settle after their
 * input, so checks see finished pages, except where the service is told to hold its replies.
 * Entries get the ids g1, g2 and so on as they are added, and the newest comes first unless a test
 * picks another order.
 */
#include "engine/platform/Window.h"
#include "engine/render/Texture.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/Localize.h"
#include "game/input/GameStateCommonInput.h"
#include "progress/Profile.h"
#include "tests/Story.h"
#include "tests/ui/online/gallery/GalleryOnline.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/online/common/EmptyListMessage.h"
#include "ui/online/common/PageFooter.h"
#include "ui/online/gallery/GalleryThumbnailPlayer.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"
#include "ui/online/workshop/WorkshopItemSlot.h"
#include "ui/popups/Panel_Status.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/widgets/TwoStateButton.h"

namespace Driver = engine::Driver;
using engine::KeyCode;

// The gallery of replays:
// Panel_Gallery with its pages of 15 tiles, and Panel_GalleryVideo, which plays one replay.
class GalleryBrowser : public GalleryOnline {
  protected:
    void OpenFromMenu() {
        Ui().m_MainMenuNew->m_GalleryButton.m_Button->m_OnClick.Invoke();
        Settle();
    }
    void PressKey(KeyCode key) {
        Driver::PressKey(key);
        Settle();
    }
    void TypePage(const std::string& text) {
        Browser().m_Footer->m_PageNumInputField->Focus();
        Driver::RunFrames();
        // Replaces the whole number, and Return then submits it. A frame has to pass between the
        // focus and the text.
        Browser().m_Footer->m_PageNumInputField->SetText(text);
        PressKey(KeyCode::Return);
    }
    void Choose(engine::DropDown& list, size_t option) {
        Click("Gallery/" + list.Object().Parent()->name + "/Dropdown");
        Click("Item " + std::to_string(option) + ": " + list.Options().at(option));
    }
    // Clicks on the first letters, as the label may be wider than the name.
    void ClickName(const engine::Label& name) {
        const engine::Rect pixels = name.GetElement().PixelRect();
        Driver::MoveTo({pixels.x + 8.0f, pixels.Center().y});
        Driver::Press();
        Driver::Release();
        // Two rounds make 0.6 s of game time: a name closes the view and also starts a new search,
        // whose tiles are checked next.
        Settle();
        Settle();
    }

    static GallerySlot& Tile(int index) { return *Browser().GetSlotForIndex(index); }
    // How many tiles show something, and the id of the first replay: "15 from g31".
    static std::string Tiles() {
        // Counts from the front and stops at the first hidden tile, so a gap would show up as a
        // smaller number. The limit is tested first, which keeps the index within the page. A
        // visible tile without a replay counts as loading.
        int count = 0;
        while (count < Gallery::NUM_SLOTS_PER_PAGE && Tile(count).IsActiveAndEnabled()) count++;
        if (count == 0) return "none";
        return std::to_string(count) +
               (Tile(0).GalleryItem() ? " from " + Tile(0).GalleryItem()->id : " loading");
    }
    // The numbers of the pages that the game has asked the service for since the last call.
    std::string PagesAskedFor() {
        // The pages are listed in the order of the requests. The searched text is 12 characters
        // long, and stoi stops at the first character that is no digit, so "search?page=7&x" adds
        // "7 ". TakeLines empties the record, which is why a second call reports only newer
        // requests.
        std::string pages;
        for (const std::string& line : service.TakeLines())
            if (const size_t at = line.find("search?page="); at != line.npos)
                pages += std::to_string(std::stoi(line.substr(at + 12))) + " ";
        return pages;
    }
    // The number of the frame that is shown:
    // the test's video gets brighter in green by 8 of 255 with each frame.
    static int FrameIn(const engine::RawImage& image) {
        // A green of 80 of 255 gives 80 / 8 = 10, the tenth frame after the first. Rounding
        // absorbs small colour errors from the decoding.
        return static_cast<int>(std::lround(image.m_Texture->Sample({0.5f, 0.8f}).g * 255 / 8));
    }
};

TEST_F(GalleryBrowser, TurnsPagesAndFetchesTheirNeighboursWithoutGrowing) {
    // 136 replays make nine full pages and a tenth with a single replay, g1.
    AddEntries(9 * 15 + 1, {.ownerId = bob, .levelId = Level(0, 1).m_Id});
    OpenFromMenu();
    // The game also fetches up to two pages before and after the one that is shown.
    EXPECT_EQ(PagesAskedFor(), "1 2 3 ");
    EXPECT_EQ(Tiles(), "15 from g136");
    EXPECT_EQ(Driver::TextOf("Gallery/NumPagesText"), "10");
    EXPECT_EQ(engine::CheckInterface(), Names{});

    // With the replies held back, the page can be seen before its replays arrive.
    service.Hold("search");
    TypePage("7");
    EXPECT_EQ(Tiles(), "15 loading");
    service.Release("search");
    Settle();
    // The page that was asked for comes first, and its neighbours follow. None of them was among
    // pages 1 to 3, so all five are fetched.
    EXPECT_EQ(PagesAskedFor(), "7 5 6 8 9 ");
    // A number past the end leads to the last page. The right arrow does nothing there, so one
    // step back reaches page 9, which starts at 136 - 8 * 15 = 16.
    TypePage("99");
    EXPECT_EQ(Tiles(), "1 from g1");
    PressKey(KeyCode::RightArrow);
    Click("Gallery/PreviousPageButton");
    EXPECT_EQ(Tiles(), "15 from g16");

    TypePage("0");
    // This shared pointer is held to the end, to show that the tile draws into the same texture on
    // each page and that closing the gallery releases it.
    const auto target = Tile(0).RenderTexture();
    // Weak pointers don't keep a picture alive, so an expired one proves that the gallery has
    // dropped it.
    std::vector<std::weak_ptr<const engine::Texture>> pictures;
    for (int page = 0; page < 8; page++) {
        // A missing picture would give a weak pointer that is expired from the start, and would be
        // mistaken for a released one.
        ASSERT_TRUE(Tile(0).PreviewTexture());
        pictures.push_back(Tile(0).PreviewTexture());
        PressKey(KeyCode::RightArrow);
    }
    // Of the pages that were left behind, only the nearest three keep their pictures.
    EXPECT_EQ(std::ranges::count_if(pictures, [](const auto& picture) { return !picture.expired(); }), 3);
    EXPECT_EQ(Tile(0).RenderTexture(), target);

    PressKey(KeyCode::Escape);
    EXPECT_TRUE(Ui().m_MainMenuNew->IsActiveAndEnabled());
    EXPECT_FALSE(Browser().IsActiveAndEnabled());
    EXPECT_EQ(target.use_count(), 1);  // nothing but this test still holds it
    EXPECT_TRUE(pictures.back().expired());
}

TEST_F(GalleryBrowser, FiltersByItsListsAndByTheNamesOfAReplay) {
    const std::string cleo = service.AccountOf("Cleo").id;
    routes.friends = {cleo};
    // The four replays differ in what the lists filter by: g1 is Ada's own, g2 is a friend's, g3
    // is a failure in the same world as g2, and g4 belongs to a workshop level and to no world.
    routes.Add({.ownerId = ada, .levelId = Level(0, 1).m_Id, .budgetUsed = 500});
    routes.Add({.ownerId = cleo, .levelId = Level(1, 0).m_Id});
    routes.Add({.ownerId = bob, .levelId = Level(1, 2).m_Id, .result = "fail"});
    routes.Add({.ownerId = bob, .itemId = "i7", .itemTitle = "All"});
    OpenFromMenu();
    EXPECT_EQ(Tiles(), "4 from g4");
    EXPECT_FALSE(Browser().m_Footer->IsActiveAndEnabled());

    Choose(*Browser().m_SortByDropdown, 1);
    EXPECT_EQ(Tiles(), "4 from g1");
    Choose(*Browser().m_CreatedByDropdown, 1);
    EXPECT_EQ(Tiles(), "1 from g2");
    Choose(*Browser().m_CreatedByDropdown, 2);
    EXPECT_EQ(Tiles(), "1 from g1");
    // Option 0 lifts the filter by creator. In the lists of worlds and levels the options run one
    // ahead of the index: option 2 is world 1, which has g2 and g3, and option 3 is level 2, which
    // has g3.
    Choose(*Browser().m_CreatedByDropdown, 0);
    Choose(*Browser().m_WorldNameDropdown, 2);
    EXPECT_EQ(Tiles(), "2 from g3");
    Choose(*Browser().m_LevelNameDropdown, 3);
    EXPECT_EQ(Tiles(), "1 from g3");
    // The one replay left is a failure, so leaving failures out empties the list.
    Click("IncludeFailsToggle");
    EXPECT_FALSE(Profile::m_GalleryIncludeFails);
    EXPECT_EQ(Driver::TextOf("Gallery/ZeroItemsMessage"), Localize::Get("UI_NO_REPLAYS_FOUND"));

    // The toggle changes back and forth while the reply to the first search is on its way.
    service.Hold("search");
    // The toggle was off, so three clicks leave it on. The replies to the earlier states must not
    // win, and g3 has to be back.
    for (int i = 0; i < 3; i++) Click("IncludeFailsToggle");
    EXPECT_TRUE(Browser().m_LoadingScreen->IsActive());
    service.Release("search");
    Settle();
    EXPECT_EQ(Tiles(), "1 from g3");

    Click("Slot0");
    EXPECT_EQ(View().m_CreatedByText->Text(), "<b>Bob</b>");
    // The tooltip reads markup, so each "<" of the name is written as "<lt>" to be shown as it is.
    EXPECT_EQ(View().GetCreatedByToolTipText(), "See all replays by <lt>b>Bob<lt>/b>");
    // The filter by name replaces the world and level chosen before. Otherwise g4, which has no
    // world, couldn't be found.
    ClickName(*View().m_CreatedByText);
    EXPECT_EQ(Tiles(), "2 from g4");
    EXPECT_EQ(Driver::TextOf("Gallery/CreatedBy/Dropdown"), "<b>Bob</b>");
    Click("Slot0");
    ClickName(*View().m_NameText);
    EXPECT_EQ(service.Last("search").Query("item_id"), "i7");

    // Opened for one level, the gallery finds its replays whatever world was chosen before.
    Choose(*Browser().m_WorldNameDropdown, 2);
    Click("Gallery/CancelButton");
    Browser().OpenCampaignLevel(Level(0, 1).m_Id);
    Settle();
    EXPECT_EQ(Tiles(), "1 from g1");
}

TEST_F(GalleryBrowser, PlaysAReplayInItsTileAndInTheView) {
    Story story;
    CHAPTER(story, "A replay plays while the pointer is over its tile.");
    // The first replay has a damaged video, and a date that can't be read.
    routes.Add({.ownerId = bob,
                .weeklyChallengeId = "12",
                .maxStress = 100.0f,
                .video = service.Store({1, 2, 3}),
                .createdAt = "yesterday"});
    // Added last, so this one is g2 and takes the first tile. The damaged one follows it as the
    // second of two.
    routes.Add({.ownerId = bob, .levelId = Level(0, 1).m_Id, .maxStress = 87.46f, .budgetUsed = 12500});
    OpenFromMenu();
    const engine::VideoPlayer& inTile = *Browser().m_ThumbnailPlayer->m_VideoPlayer;
    // A second of hovering plays ten frames.
    // Leaving the tile pauses the video, and the next visit goes on from there.
    for (const int frame : {10, 20}) {
        EXPECT_EQ(Driver::MoveOver("Slot0"), "");
        // Waits in real time with the game's clock stopped, so the slow start of the decoder takes
        // nothing from the second that is measured.
        CatchUp(inTile);
        Driver::RunFrames(11, 1.0 / 10.9);  // just over a second
        CatchUp(inTile);
        EXPECT_NEAR(FrameIn(*Tile(0).m_RawImage), frame, 1);
        // The video has 30 frames, so frame 10 fills 11 / 30 of the bar. The tolerance is a little
        // more than one frame.
        EXPECT_NEAR(Tile(0).m_Progress->m_Fill, static_cast<float>(frame + 1) / 30.0f, 0.04f);
        EXPECT_EQ(Driver::MoveOver("Gallery/CancelButton"), "");
        EXPECT_TRUE(inTile.IsPaused());
    }

    CHAPTER(story, "The view shows the replay's details.");
    const engine::VideoPlayer& player = *View().m_VideoPlayer;
    Click("Slot0");
    CatchUp(player);
    const Names shown = Driver::ShownTexts();
    // The stress of 87.46 is cut to 87.4 and not rounded to 87.5.
    for (const std::string text : {"$12,500", "Mar-05-21", "Highest stress: 87.4%", "1 / 2"})
        EXPECT_TRUE(std::ranges::count(shown, text)) << text;
    EXPECT_EQ(engine::CheckInterface(), Names{});
    EXPECT_FALSE(View().m_TrashButton->IsActiveAndEnabled());
    EXPECT_FALSE(inTile.IsPlaying());
    // The buttons that copy an id or an address are hidden in this edition, but have to work.
    for (const auto& [hidden, copied] :
         {std::pair(Tile(0).m_CopyIdToClipoardButton, std::string("g2")),
          std::pair(View().m_ClipboardButton, service.Address(WebService::GallerySite) + "g2")}) {
        EXPECT_FALSE(hidden->IsActiveAndEnabled());
        // Invoked directly, because a hidden button can't be clicked.
        hidden->m_OnClick.Invoke();
        EXPECT_EQ(engine::Window::ClipboardText(), copied);
    }

    CHAPTER(story, "The view pauses, ends and plays again.");
    Click("GalleryVideo/PlayButton");
    // The picture may lag behind the player, so it has to catch up before the two frame numbers
    // are compared.
    CatchUp(player);
    EXPECT_TRUE(player.IsPaused());
    EXPECT_TRUE(View().m_PlayButton->IsOn());
    EXPECT_EQ(FrameIn(*View().m_RawImage), player.Frame());
    Click("GalleryVideo/PlayFromImage");
    // Three seconds are enough to reach the end from wherever the pause was. The player then gives
    // up its video, and has to prepare it again for the next start.
    Driver::RunFrames(30, 0.1);
    EXPECT_EQ(View().m_DurationText->Text(), "0:03  /  0:03");
    EXPECT_FALSE(player.IsPrepared());
    EXPECT_TRUE(View().m_PlayButton->IsOn());
    Click("GalleryVideo/PlayButton");
    CatchUp(player);
    EXPECT_TRUE(player.IsPlaying());
    // A low frame number shows that the video began again instead of going on from its end.
    EXPECT_LT(player.Frame(), 15);

    CHAPTER(story, "A video that can't be played leaves the waiting sign on, and breaks nothing else.");
    Click("GalleryVideo/NextButton");
    CatchUp(player);
    Driver::RunFrames(6, 0.1);
    EXPECT_TRUE(View().m_WaitAnimation->IsActive());
    // A stress of 100 is shown as words instead of a percentage. The unreadable date and the world
    // that a weekly challenge lacks leave their texts empty.
    EXPECT_EQ(View().m_MaxStressText->Text(), Localize::Get("UI_HAS_BREAKS"));
    EXPECT_EQ(View().m_WorldText->Text() + View().m_DateText->Text(), "");
    EXPECT_FALSE(View().m_WorkshopButton->IsActiveAndEnabled());
    EXPECT_FALSE(View().m_NextButton->m_IsInteractable);
    PressKey(KeyCode::Escape);
    EXPECT_TRUE(Browser().IsActiveAndEnabled());
    EXPECT_FALSE(View().IsActiveAndEnabled());
}

TEST_F(GalleryBrowser, TheViewCrossesPagesLeadsToTheWorkshopAndDeletesOnesOwn) {
    Story story;
    CHAPTER(story, "The view turns the pages behind it.");
    // Pages of 15, 15 and 1. The last tile of the first page is g17, so the next replay, g16,
    // opens the second page.
    AddEntries(31, {.ownerId = ada, .itemId = "i7", .itemTitle = "Gorge"});
    OpenFromMenu();
    EXPECT_EQ(Driver::Tap("Slot14"), "");
    Settle();
    PressKey(KeyCode::RightArrow);
    Settle();
    EXPECT_EQ(View().m_CounterText->Text() + ", " + Tiles(), "16 / 31, 15 from g16");
    Click("GalleryVideo/PrevButton");
    Settle();
    EXPECT_EQ(View().m_CounterText->Text() + ", " + Tiles(), "15 / 31, 15 from g31");

    CHAPTER(story, "The view leads to the replay's level.");
    Click("GalleryVideo/WorkshopButton");
    Panel_WorkshopItem& level = *Ui().m_Workshop->m_WorkshopItemPanel;
    ASSERT_TRUE(level.IsActiveAndEnabled());
    EXPECT_FALSE(View().m_NextButton->IsActiveAndEnabled());
    // The Ref turns empty once the slot is destroyed, which is how the test sees that the level's
    // window has been cleaned up.
    const engine::Ref<WorkshopItemSlot> slot = level.m_Slot;
    EXPECT_EQ(slot->m_Item->title, "Gorge");
    PressKey(KeyCode::Escape);
    // Moves the view to the 14th replay, g18 in tile 13, which is deleted below.
    PressKey(KeyCode::LeftArrow);
    EXPECT_FALSE(slot);

    CHAPTER(story, "Deleting a replay fails the first time, and succeeds the second.");
    // Replaces the answer to one DELETE. The second attempt reaches the routes and removes the
    // entry.
    service.AnswerNext("DELETE", {500});
    for (const char* result : {"The replay couldn't be deleted (Code 500).", "The replay is gone."}) {
        // The view may have closed after the failed attempt, and is opened again on the same
        // replay.
        if (!View().IsActiveAndEnabled()) Click("Slot13");
        EXPECT_EQ(Tile(13).GalleryItem()->id, "g18");
        Click("GalleryVideo/TrashButton");
        Click("PopUpMessage/OkButton");
        EXPECT_EQ(Ui().m_Status->m_Text->Text(), result);
        Click("Status/OK");
    }
    EXPECT_EQ(routes.entries.size(), 30u);
    // The replays behind g18 move up by one, and g16 comes over from the second page. The 30 that
    // are left fill two pages.
    EXPECT_EQ(Tile(13).GalleryItem()->id + Tile(14).GalleryItem()->id, "g17g16");
    EXPECT_EQ(Driver::TextOf("Gallery/NumPagesText"), "2");

    CHAPTER(story, "A level's window leads to its replays, and is the same on the way back.");
    // Keeps the item, so that the window can be opened for it again further down.
    const auto item = level.m_Item;
    PressKey(KeyCode::Escape);
    Ui().m_MainMenuNew->m_CommunityButton.m_Button->m_OnClick.Invoke();
    level.Open(nullptr, nullptr, item, 4, 9);
    Settle();
    Click(level.Object().name + "/GalleryButton");
    EXPECT_EQ(service.Last("gallery/entries").Query("item_id"), "i7");
    EXPECT_FALSE(Ui().m_Workshop->IsActiveAndEnabled());
    // No key may reach a level behind the two windows.
    EXPECT_TRUE(GameStateCommonInput::IgnoreKeyboardInput());
    Click("Slot0");
    Click("GalleryVideo/WorkshopButton");
    // One Escape each for the level's window, the view and the gallery. The workshop then returns
    // with the level and the index it was opened with.
    for (int window = 0; window < 3; window++) PressKey(KeyCode::Escape);
    EXPECT_TRUE(Ui().m_Workshop->IsActiveAndEnabled());
    EXPECT_TRUE(level.IsActiveAndEnabled());
    EXPECT_FALSE(Browser().IsActiveAndEnabled());
    EXPECT_EQ(level.m_ItemIndex, 4);
    // Clicks without settling, so that the Escape comes in the middle of the change of windows.
    EXPECT_EQ(Driver::Click(level.Object().name + "/GalleryButton"), "");
    PressKey(KeyCode::Escape);  // while the workshop is still closing
    EXPECT_TRUE(Ui().m_Workshop->IsActiveAndEnabled());
}

TEST_F(GalleryBrowser, ShortPagesGarbageAndBeingOfflineHarmNothing) {
    // A reply that promises 15 replays but has two, one of them without an id.
    service.AnswerNext(
        "search", {200, R"({"data":[{"id":"a"},{}],"meta":{"current_page":1,"per_page":15,"total":15}})"});
    OpenFromMenu();
    EXPECT_EQ(Tiles(), "2 from a");
    Click("Slot1");
    EXPECT_FALSE(View().m_TrashButton->IsActiveAndEnabled());
    // The reply promised 15 replays, so the view tries a third one, finds nothing, logs it and
    // closes.
    PressKey(KeyCode::RightArrow);
    EXPECT_EQ(TakeLogged("no longer available"), 1);
    EXPECT_FALSE(View().IsActiveAndEnabled());

    for (const WebService::Reply& reply : WebService::Garbage()) {
        service.AnswerNext("search", reply);
        Click("IncludeFailsToggle");
        EXPECT_FALSE(Browser().m_LoadingScreen->IsActive());
        // Not each of these replies raises a warning. Where one does, it has to be closed before
        // the next click on the toggle.
        if (!PopUpWarning::IsActive()) continue;
        EXPECT_EQ(Browser().m_ZeroItemsMessage->GetReason(), EmptyListMessage::Reason::Failed);
        Click("PopUpWarning/OkButton");
    }
    EXPECT_GE(TakeLogged("Failed To Download Gallery Items"), 3);
    // One search for the opening and one for each reply: a failed search is neither repeated nor
    // followed by its neighbours.
    EXPECT_EQ(service.Count("search"), 1 + std::ssize(WebService::Garbage()));

    // Replies that don't say which page they hold. Each of the three pages is asked for once.
    service.TakeLines();
    service.AnswerNext("search", {200, R"({"data":[{"id":"a"}],"meta":{"per_page":1,"total":3}})"}, 5);
    Click("IncludeFailsToggle");
    // A total of 3 with 1 per page makes three pages, the one shown and its two neighbours. A
    // reply without a page number must not cause another request.
    EXPECT_EQ(service.TakeLines().size(), 3u);

    service.SignOut();
    Click("IncludeFailsToggle");
    // Being signed out is no failure, so the empty list gives the reason and no warning pops up.
    EXPECT_FALSE(PopUpWarning::IsActive());
    EXPECT_TRUE(Browser().m_ZeroItemsMessage->IsActiveAndEnabled());
    EXPECT_EQ(Browser().m_ZeroItemsMessage->GetReason(), EmptyListMessage::Reason::Offline);
}
