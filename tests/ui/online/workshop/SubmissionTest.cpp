/*
 * Checks what leaves the editor when a player submits a level, and what the level on the device
 * keeps of the answer. A submission runs from the dialog through a question, where one is needed,
 * and a test run to the upload, whose reply sets the id in WorkshopSubmit and in the saved layout.
 * The tests look at both places, since the editor's state and the file can differ. The rest covers
 * what is made for an upload, such as form, budget, tags and picture, and the ways around the
 * dialog: the list of the player's uploads and the batch.
 */
#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "bridge/actuators/Pistons.h"
#include "dev/BatchUploadToWorkshop.h"
#include "engine/net/HttpForm.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsFormat.h"
#include "level/SandboxSettings.h"
#include "online/workshop/WorkshopPreview.h"
#include "online/workshop/WorkshopUpload.h"
#include "online/workshop/WorkshopUploadBody.h"
#include "progress/Profile.h"
#include "saves/SandboxLayout.h"
#include "tests/Story.h"
#include "tests/ui/online/workshop/SharingLevels.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/menus/FileSlot.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/online/workshop/Panel_WorkshopConfirmBudget.h"
#include "ui/online/workshop/Panel_WorkshopSubmit.h"
#include "ui/popups/Panel_Status.h"
#include "ui/sandbox/files/Panel_LoadSandboxLayout.h"

using namespace engine;

namespace {

// Counts a pixel once, however many of its four bytes differ. Pixel 1, for example, is bytes 4 to
// 7. The size is read from the first picture alone, so the second must be at least as large.
int CountDifferentPixels(const Texture& a, const Texture& b) {
    int count = 0;
    for (int i = 0; i < a.Width() * a.Height(); i++)
        count += !std::equal(a.Pixels() + 4 * i, a.Pixels() + 4 * i + 4, b.Pixels() + 4 * i);
    return count;
}

// WorkshopSubmit and its window, with which players send levels from the editor to the workshop.
class Submission : public SharingLevels {
  protected:
    // Reads the file anew at each call, so it tells what was saved, while WorkshopSubmit::m_Id
    // tells what the editor holds. The layout has to exist, as the result is used at once.
    static WorkshopProxy SavedIdentity(const std::string& name) {
        return SandboxLayout::Load(SandboxLayout::GetSavePath(), name)->m_Workshop;
    }
    // Submits a level that was sent before, and lets the service answer whether it still has it.
    void SubmitAgain() {
        OpenSubmission();
        Click("SubmitButton");
        // Has to be looked for before the service settles, because its answer replaces this text
        // with the question whether to update the level (ChoiceA) or send it as a new one
        // (ChoiceB).
        EXPECT_TRUE(Shows(Localize::Get("UI_STATUS_CHECKING_LEVEL")));
        service.Settle();
    }
    // Call it once the test run has started. Requests made before, such as the check for the
    // level, are dropped first, so the upload has to be the only one that follows.
    void ExpectUpload(const std::string& line, const char* statusKey) {
        service.TakeLines();
        WaitForTestRun();
        service.Settle();
        EXPECT_EQ(service.TakeLines(), Lines{line});
        ExpectStatus(statusKey);
    }
};

TEST(WorkshopUpload, TheFormHoldsWhatTheServiceAsksForInItsOrder) {
    const Bytes level{1, 2, 3}, png = Texture(2, 2).ToPng();
    const WorkshopUploadBody full(" Gorge\n", " Deep ", 12000, "Wood", {"autoplay", "hydraulics"}, level,
                                  png);
    // The opposite of the body above in each respect: a blank description, no limit, no tags, and
    // a preview that isn't a PNG.
    const WorkshopUploadBody bare("Gorge", "  ", Budget::UNLIMITED_CASH_BUDGET, "None", {}, level, level);
    // Writes a file as its name and type instead of its bytes, which keeps the expected texts
    // readable.
    const auto partsOf = [](const WorkshopUploadBody& body) {
        std::string text;
        const HttpForm form = WorkshopUpload::CreateUploadForm(body);
        for (const HttpForm::Part& part : form.Parts())
            text += part.name + "=" +
                    (part.filename.empty() ? part.value : part.filename + " " + part.contentType) + ";";
        return text;
    };
    // The hash comes from the first body but is expected in both, so packing the same level twice
    // has to give the same bytes.
    const std::string payload =
        "payload_hash=" + Utils::MD5HashFor(full.m_Payload) + ";payload=file.zip zip;preview_type=image;";
    // Spaces and line breaks around the texts are gone, and 12000 has become $12,000. Of the tags,
    // only "autoplay" has a field of its own here.
    EXPECT_EQ(partsOf(full), "title=Gorge;description=Deep;" + payload +
                                 "preview_payload=preview_payload.png image/png;visibility=public;"
                                 "metadata[budget]=$12,000;metadata[resources]=Wood;autoplay=1;");
    // The blank description is left out altogether instead of being sent empty. Bytes that aren't
    // a PNG go out as plain data.
    EXPECT_EQ(partsOf(bare),
              "title=Gorge;" + payload +
                  "preview_payload=preview_payload.dat application/octet-stream;visibility=public;"
                  "metadata[budget]=Unlimited;metadata[resources]=None;autoplay=0;");
    EXPECT_EQ(Utils::UnZipPayload(full.m_Payload), level);
    EXPECT_EQ(full.m_Tags, "autoplay, hydraulics");
    EXPECT_EQ(bare.m_Tags, "none");
}

TEST_F(Submission, ALevelGoesUpAfterItsTestRunAndCanBeUpdatedOrSharedAnew) {
    Story story;
    CHAPTER(story, "The title is checked, and closing the dialog keeps the texts.");
    Edit("2-01");
    // The level needs a file, since the ids from the service are later read back from it.
    ASSERT_TRUE(Sandbox::Save("Gorge.layout", "Gorge"));
    OpenSubmission();
    EXPECT_EQ(Ui().m_WorkshopSubmit->m_TitleInputField->Text(), "Gorge");
    // Two characters once the spaces are gone, but six bytes in UTF-8. The warning shows that the
    // minimum of three counts characters, and does so after trimming.
    Write("WorkshopSubmit/TitleInputField", " 橋梁 ");
    Click("SubmitButton");
    ExpectWarning(Localize::Get("WARN_WORKSHOP_MIN_TITLE_LEN", "3"));
    Write("WorkshopSubmit/TitleInputField", " Gap ");
    Write("WorkshopSubmit/DescriptionInputField", "Mind it");
    Click("AutoPlayToggle");
    // The texts are typed only this once. The upload two chapters later shows that closing the
    // dialog kept them.
    Driver::PressKey(KeyCode::Escape);
    Settle();
    EXPECT_FALSE(Ui().m_WorkshopSubmit->IsActiveAndEnabled());

    CHAPTER(story, "The player stops the test run, so nothing is sent.");
    OpenSubmission();
    Click("SubmitButton");
    ASSERT_EQ(State(), GameState::SIM);
    // Lets the run go on for 1.5 s, so that the key stops a run that is well under way.
    Driver::RunFrames(15, 0.1);
    Driver::PressKey(KeyCode::Space);
    WaitForTestRun();
    ExpectWarning(Localize::Get("WARN_WORKSHOP_SIM_FAIL"));
    service.Settle();
    EXPECT_EQ(service.TakeLines(), Lines{});

    CHAPTER(story, "After the test run, the level is sent.");
    OpenSubmission();
    Click("SubmitButton");
    ExpectUpload("POST /v1/item/create", "UI_STATUS_SUBMIT_WORKSHOP_SUCCESS");
    EXPECT_FALSE(Ui().m_LevelComplete->IsActiveAndEnabled());
    const WebService::Request& sent = service.Last("item/create");
    EXPECT_EQ(sent.Field("title") + "|" + sent.Field("description") + "|" + sent.Field("autoplay"),
              "Gap|Mind it|1");
    // The update below has to go to this id, and the new level has to get another.
    const std::string first = WorkshopSubmit::m_Id;
    ASSERT_NE(first, "");
    // The id has to be in the file too, or the level would be taken for a new one when it is next
    // loaded.
    EXPECT_EQ(SavedIdentity("Gorge").m_Id, first);
    EXPECT_NE(SavedIdentity("Gorge").m_LeaderboardId, "");

    CHAPTER(story, "The level is updated.");
    SubmitAgain();
    Click("PopUpTwoChoices/ChoiceA");
    ExpectUpload("POST /v1/item/" + first + "/update", "UI_STATUS_SUBMIT_WORKSHOP_SUCCESS");
    EXPECT_EQ(WorkshopSubmit::m_Id, first);

    CHAPTER(story, "A stopped test run keeps the old id.");
    // The player wants to send it as a new level, but stops the test run.
    SubmitAgain();
    Click("PopUpTwoChoices/ChoiceB");
    Driver::RunFrames(15, 0.1);
    Driver::PressKey(KeyCode::Space);
    WaitForTestRun();
    ExpectWarning(Localize::Get("WARN_WORKSHOP_SIM_FAIL"));
    // Choosing to send a new level must not drop the old id before the upload has succeeded, or
    // the player could no longer update the first one.
    EXPECT_EQ(WorkshopSubmit::m_Id, first);

    CHAPTER(story, "The level is sent as a new one.");
    SubmitAgain();
    Click("PopUpTwoChoices/ChoiceB");
    ExpectUpload("POST /v1/item/create", "UI_STATUS_SUBMIT_WORKSHOP_SUCCESS");
    const std::string second = SavedIdentity("Gorge").m_Id;
    EXPECT_NE(second, first);

    CHAPTER(story, "Offline, the level isn't sent as a new one without asking.");
    // Nobody knows now whether the workshop still has the level.
    service.SignOut();
    SubmitAgain();
    Click("PopUpTwoChoices/ChoiceA");
    // The question still offers the update, which the service then turns down because nobody is
    // signed in.
    ExpectUpload("POST /v1/item/" + second + "/update", "UI_STATUS_SUBMIT_WORKSHOP_NETWORK ERROR");
    EXPECT_EQ(TakeLogged("Submit To Workshop Failure: Code 401"), 1);
    EXPECT_EQ(WorkshopSubmit::m_Id, second);

    CHAPTER(story, "Damaged replies keep the id.");
    service.SignIn("Ada");
    for (const WebService::Reply& garbage : WebService::Garbage()) {
        // This one is a valid answer, as any text can be an id.
        if (garbage.body.starts_with(R"({"id")")) continue;
        service.AnswerNext("POST", garbage);
        // Called without dialog and test run, which play no part in how a reply is read.
        WorkshopSubmit::Submit({}, *SandboxLayout::SerializeToProxies());
        service.Settle();
        ExpectStatus("UI_STATUS_SUBMIT_WORKSHOP_FAILED");
        EXPECT_EQ(WorkshopSubmit::m_Id, second);
    }
}

TEST_F(Submission, ALevelLoadedUnderTheDialogKeepsItsOwnTexts) {
    Edit("2-01");
    // Set before saving, so the file holds this title and loading brings it back.
    WorkshopSubmit::m_Title = "Saved";
    ASSERT_TRUE(Sandbox::Save("Gorge.layout", "Gorge"));
    OpenSubmission();
    // Closing the dialog keeps its texts, and loading closes it. This title must not end up in the
    // level that was just loaded.
    Write("WorkshopSubmit/TitleInputField", "Of the level before");
    for (const char* button : {"TopBar/MainMenuButton", "PauseMenu/Load"}) Click(button), Settle();
    Click("LoadSandboxLayout/LoadButton");
    Settle();
    EXPECT_FALSE(Ui().m_WorkshopSubmit->IsActiveAndEnabled());
    EXPECT_EQ(WorkshopSubmit::m_Title, "Saved");
}

TEST_F(Submission, ALevelWithoutABudgetIsGivenOneThatItsBridgeKeeps) {
    // One and a half times the cost of the bridge, rounded up to thousands.
    for (const auto& [cost, suggestion] :
         {std::pair(0.0f, 0), {1.0f, 1000}, {1234.0f, 2000}, {2000.0f, 3000}, {12345.6f, 19000}}) {
        // 12345.6 makes 18518.4 and so 19000, while 2000 makes exactly 3000 and stays there. A
        // bridge that costs nothing is given 0.
        Budget::m_BridgeCost = cost;
        Panel_WorkshopConfirmBudget::SetSuggestedBudget();
        EXPECT_EQ(Budget::m_CashBudget, suggestion) << cost;
    }

    Edit("2-01");
    Budget::m_CashBudget = Budget::UNLIMITED_CASH_BUDGET;
    ASSERT_TRUE(Sandbox::Save("Gorge.layout", "Gorge"));
    // Budgets are whole numbers, so the cost is compared after rounding.
    const int cost = RoundToInt(Budget::m_BridgeCost);
    OpenSubmission();
    Click("SubmitButton");
    Settle();
    Write("CashBudgetInputField/InputField", "77000 ");
    // Leaving the question has to discard the number typed, and no test run may start.
    Driver::PressKey(KeyCode::Escape);
    Settle();
    EXPECT_EQ(Budget::m_CashBudget, Budget::UNLIMITED_CASH_BUDGET);
    EXPECT_EQ(State(), GameState::SANDBOX);

    Click("SubmitButton");
    Settle();
    // Less than the bridge costs, which then becomes the budget.
    Write("CashBudgetInputField/InputField", "500");
    Click("ConfirmBudgetPanel/OKButton");
    // Read from the file before the test run is over, so the new budget is saved on confirming and
    // not only after the upload.
    EXPECT_EQ(SandboxLayout::Load(SandboxLayout::GetSavePath(), "Gorge")->m_Budget.m_CashBudget, cost);
    ExpectUpload("POST /v1/item/create", "UI_STATUS_SUBMIT_WORKSHOP_SUCCESS");
    EXPECT_EQ(service.Last("create").Field("metadata[budget]"), Utils::FormatCash(cost));
    OpenSubmission();
    // The upload must leave the dialog ready for another submission.
    EXPECT_EQ(Driver::GetClickFailureReason("SubmitButton"), "");
}

TEST_F(Submission, TagsAndPictureTellOfTheLevelButNotOfItsSolution) {
    Edit("3-04");
    SandboxSettings::m_HydraulicControllerEnabled = true;
    WorkshopSubmit::SetTags(true);
    // The level's bridge has pistons, which bring in the second tag. The order is part of the
    // check.
    EXPECT_EQ(WorkshopSubmit::m_Tags, (Lines{"autoplay", "hydraulics", "hydraulic-controller"}));
    Driver::RunFrames(2);
    // Taken before the picture is made. Making it may move the view and hide the bridge, but has
    // to put everything back to the last pixel.
    const auto editor = TakeScreenshotOfWorld();
    const Vector3 pivot = PointsOfView::m_Pivot;
    WorkshopPreview::Create();
    const Bytes withBridge = WorkshopPreview::m_PreviewBytes;
    EXPECT_TRUE(PointsOfView::m_Pivot == pivot);
    EXPECT_EQ(CountDifferentPixels(*editor, *TakeScreenshotOfWorld()), 0);
    const auto picture = Texture::FromPng(withBridge);
    ASSERT_TRUE(picture);
    EXPECT_EQ(std::pair(picture->Width(), picture->Height()), std::pair(512, 288));

    Bridge::Clear();
    Budget::m_CashBudget = Budget::UNLIMITED_CASH_BUDGET;
    SandboxSettings::m_Unbreakable = true;
    WorkshopSubmit::SetTags(false);
    // The controller is still switched on, but with the bridge gone neither tag about hydraulics
    // is left.
    EXPECT_EQ(WorkshopSubmit::m_Tags, (Lines{"unlimited-budget", "unbreaking"}));
    WorkshopPreview::Create();
    EXPECT_TRUE(WorkshopPreview::m_PreviewBytes == withBridge);  // the picture never shows the bridge
    // A visible change to the level has to change the picture. Otherwise the equality above would
    // prove nothing.
    Place("Objects/Rock", Vector2(6.0f, 4.0f));
    WorkshopPreview::Create();
    EXPECT_FALSE(WorkshopPreview::m_PreviewBytes == withBridge);
}

TEST_F(Submission, TheEditorListsAllOfThePlayersUploadsAndOpensTheNewestFormOfOne) {
    const WebService::Account& ada = service.AccountOf("Ada");
    // With the hundred that follow, Ada has 101 levels, one more than fits on a page, and the
    // oldest is the one on page 2.
    ItemRoutes::Item& oldest = items.Add(ada, "A first try", PayloadOf("2-01"));
    for (int i = 0; i < 100; i++) items.Add(ada, "Try " + std::to_string(i));
    items.Add(service.AccountOf("Bo"), "Not hers");
    const Panel_FileLoader& list = *Ui().m_LoadSandboxLayout->m_FileLoader;
    // Sorted by name, "A first try" comes before every "Try", so the first entry is the oldest
    // level.
    Profile::m_SortSandboxLayoutsByDate = false;
    const auto openList = [&] {
        Driver::PressKey(FunctionKey(8));
        Settle();
        Click("WorkshopTabButton");
        // Visible only until the answer is there, so it is checked before the service settles.
        EXPECT_TRUE(Ui().m_LoadSandboxLayout->m_WaitAnimation->IsActive());
        service.Settle();
    };
    const auto chooseFirst = [&] {
        Driver::PressKey(KeyCode::Return);
        service.Settle();
        Settle();
    };

    openList();
    const std::string search = "GET /v1/items/search?page=";
    const std::string mine = "&per_page=100&only_owned_by_me=1&order_by=MOST_RECENT&timeframe=ALL";
    EXPECT_EQ(service.TakeLines(), (Lines{search + "1" + mine, search + "2" + mine}));
    // Both pages are joined, and Bo's level isn't among them.
    ASSERT_EQ(list.NumSlots(), 101);
    service.AnswerNext("/files/", {200, ""});
    chooseFirst();
    ExpectWarning(Localize::Get("WARN_WORKSHOP_DOWNLOAD_FAIL"));

    // A level that arrives after the dialog was closed is stored, but doesn't replace the one in the editor.
    service.Hold("/files/");
    chooseFirst();
    // Closes the list while the file is still held back.
    Driver::PressKey(KeyCode::Escape);
    service.Release("/files/");
    service.Settle();
    Settle();
    EXPECT_EQ(WorkshopSubmit::m_Id, "");
    openList();
    chooseFirst();
    // One request got the empty file and one was held. The choice just made took the level from
    // the device.
    EXPECT_EQ(service.Count("/files/"), 2);
    EXPECT_EQ(WorkshopSubmit::m_Id, oldest.id);
    EXPECT_TRUE(WorkshopSubmit::BridgeInLevel());
    EXPECT_FALSE(Ui().m_LoadSandboxLayout->IsActiveAndEnabled());
    EXPECT_FALSE(Sandbox::m_UnsavedChanges);

    // A newer version of the level, which has pistons.
    oldest.payload = service.Store(PayloadOf("3-04"));
    // The new date makes the stored copy outdated. Without it, the old file without pistons would
    // be opened.
    oldest.lastUpdate++;
    openList();
    chooseFirst();
    EXPECT_GT(Pistons::GetNumPistons(), 0);

    service.AnswerNext("page=2", {500});
    openList();
    // A page that fails costs only its own entries, and those of page 1 are still shown.
    EXPECT_EQ(list.NumSlots(), 100);

    // Replies that don't say which page they hold. After three, the list is complete.
    service.AnswerNext("/items/search", {200, R"({"data":[{"id":"a"}],"meta":{"last_page":3}})"}, 5);
    openList();
    // Each reply holds one entry and names 3 as the last page. Five replies are ready, but only
    // three may be used, and entries with the same id aren't merged.
    EXPECT_EQ(list.NumSlots(), 3);
}

TEST_F(Submission, ABatchSendsEveryLevelThatCanBeReadAndLeavesTheOthersAlone) {
    Edit("2-01");
    ASSERT_TRUE(Sandbox::Save("A.layout", "A"));
    // Set after "A" was saved, so "A" has no title while "C" and "D" share this one.
    WorkshopSubmit::m_Title = "Named";
    ASSERT_TRUE(Sandbox::Save("C.layout", "C"));
    ASSERT_TRUE(Sandbox::Save("D.layout", "D"));
    const Bytes garbled{26, 0, 0, 0, 9};
    ASSERT_TRUE(SandboxLayout::Write("B.layout", garbled));
    // The first upload fails, and the others still follow. "B" can't be read.
    service.AnswerNext("create", {500});

    BatchUploadToWorkshop::BatchUploadAll();
    // Each step handles one stage, and settling brings the reply that the next one waits for. The
    // limit of 50 ends the loop if the batch never finishes.
    for (int step = 0; step < 50 && BatchUploadToWorkshop::m_Uploading; step++) {
        BatchUploadToWorkshop::Process();
        service.Settle();
    }
    EXPECT_FALSE(BatchUploadToWorkshop::m_Uploading);
    EXPECT_FALSE(Ui().m_Status->IsActiveAndEnabled());
    EXPECT_EQ(TakeLogged("Skipping B.layout"), 1);
    Lines sent;
    for (const WebService::Request& request : service.Requests())
        if (request.method == "POST")
            sent.push_back(request.Field("title") + "|" + request.Field("description"));
    // "A" has no title and goes out with both replacement texts. The others have one, and their
    // empty description is sent as it is.
    EXPECT_EQ(sent, (Lines{"No Title|No Description", "Named|", "Named|"}));
    // A file that can't be read has to stay as it is, byte for byte.
    EXPECT_EQ(ReadFile(SandboxLayout::GetLocalPath("B")), garbled);
    EXPECT_EQ(SavedIdentity("A").m_Id, "");
    EXPECT_NE(SavedIdentity("C").m_Id, "");
    // The same title doesn't make them one level: each file gets the id of its own upload.
    EXPECT_NE(SavedIdentity("C").m_Id, SavedIdentity("D").m_Id);

    // Outside the sandbox, the batch has to refuse before it starts anything.
    GoTo(GameState::BUILD);
    BatchUploadToWorkshop::BatchUploadAll();
    EXPECT_EQ(TakeLogged("Batch Upload must be run from Sandbox Mode"), 1);
    EXPECT_FALSE(BatchUploadToWorkshop::m_Uploading);
}

}  // namespace
