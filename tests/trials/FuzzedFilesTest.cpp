/*
 * Takes content that the game can read, damages its fields, its JSON or its bytes with a Fuzzer,
 * stores it where the game looks for it, then loads it and lets the game run for some frames.
 * Trial::PlayCases hands the Fuzzer to a case, and the choices within the case are drawn from it.
 * A return or a failed ASSERT inside a case's lambda leaves that call alone. Much of the game's
 * state is static and outlasts a case, so the cases write their files anew and load or reset what
 * they use.
 */
#include <cmath>

#include "bridge/Bridge.h"
#include "dev/LevelViewer.h"
#include "engine/content/FieldValues.h"
#include "engine/scene/Transform.h"
#include "foundation/GameManager.h"
#include "foundation/Serialize.h"
#include "foundation/utils/Utils.h"
#include "level/Sandbox.h"
#include "level/SandboxCustomCamera.h"
#include "level/shapes/CustomShapes.h"
#include "online/campaigns/CampaignLayout.h"
#include "online/campaigns/CampaignWorkshop.h"
#include "online/rankings/LeaderBoards.h"
#include "online/workshop/PersistentWorkshopCampaigns.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "tests/game/Game.h"
#include "tests/trials/Trial.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/dialogs/Panel_LoadBridge.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/settings/Panel_Settings.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"

using engine::Bytes;
using engine::Json;

namespace {

// Damages files that the game reads, and plays on with them. The game may refuse a file, but must not crash
// or log an error. tools/spoil_files plays many more cases.
class FuzzedFiles : public Game {
  protected:
    static LevelViewer::Layout RandomLevel(Fuzzer& fuzzer) {
        // The folder is listed on the first call and the names are kept, so later cases just pick
        // from them.
        static const auto names = engine::ListFiles(engine::ContentPath("Levels"), ".layout");
        return SandboxLayout::Load(engine::ContentPath("Levels"), names[fuzzer.random.Below(names.size())]);
    }
    // Damage comes in two layers. Changed fields are serialized properly, so odd values can get
    // past the reader and into the game; the changed bytes then test the reader itself.
    static Bytes CreateMutatedLevel(Fuzzer& fuzzer) {
        return fuzzer.Mutate(fuzzer.MutateRecord(*RandomLevel(fuzzer)).SerializeBinary());
    }

    static void TryRun() {
        StartRun();
        engine::Driver::RunFrames(15, 0.1);
        StopRun();
    }
    // Adding the length of the position to the size lets one check cover both: a NaN or an
    // infinity in either makes the sum NaN or infinite. A camera move that is still under way
    // fails too, so callers first run the frames it may need.
    static void ExpectSoundView() {
        EXPECT_FALSE(CameraInterpolate::IsActive());
        EXPECT_TRUE(
            std::isfinite(Cameras::MainTransform().Position().Length() + Cameras::GetOrthographicSize()));
    }

    // Returns whether the layout was accepted, judged by the current layout's name. That tells a
    // load from a refusal only if the name isn't left over from an earlier load, which is why a
    // new sandbox is started first.
    static bool LoadLevel(const std::string& name) {
        Sandbox::StartNewSandbox("Western");
        Sandbox::LoadLayout(name + ".layout", name);
        return Sandbox::m_CurrentLayoutName == name;
    }

    // Needs a file that holds valid JSON, as the parse error isn't looked at. The tree is damaged
    // first, which still gives well-formed text, and then the text itself. A failed ASSERT here
    // returns from this function but not from the case that called it.
    static void MutateFile(const std::string& path, Fuzzer& fuzzer) {
        const auto text = engine::ReadTextFile(path);
        ASSERT_TRUE(text) << path;
        std::string error;
        const Json tree = Json::Parse(*text, error);
        ASSERT_TRUE(
            engine::WriteTextFile(path, fuzzer.Mutate(fuzzer.Mutate(tree, Fuzzer::Types::Any).ToText())));
    }
};

TEST_F(FuzzedFiles, Levels) {
    GameManager::SetGameMode(GameMode::SANDBOX);
    GoTo(GameState::SANDBOX);
    Trial::PlayCases([](Fuzzer& fuzzer) {
        ASSERT_TRUE(SandboxLayout::Write("Damaged.layout", CreateMutatedLevel(fuzzer)));
        // A refused level is a fine outcome and ends the case.
        if (!LoadLevel("Damaged")) return;
        engine::Driver::RunFrames(2);
        GoTo(GameState::BUILD);
        TryRun();
        GoTo(GameState::SANDBOX);
        ExpectSoundView();
        // Whatever the game accepted it must also be able to save and read back, however odd its
        // values are. Here a refusal is a failure, unlike for the damaged file above.
        ASSERT_TRUE(Sandbox::Save("Again.layout", "Again"));
        ASSERT_TRUE(LoadLevel("Again"));
    });
}

// Levels in the text format in which the game saved its first ones.
TEST_F(FuzzedFiles, OldLevels) {
    const std::string folder = engine::PersistentPath("");
    Trial::PlayCases([&](Fuzzer& fuzzer) {
        // The layout returned by RandomLevel is a temporary that lives until the end of this
        // statement, long enough to be read through the raw pointer.
        const Json level = engine::RecordToJson(SandboxLayoutData::StaticType(), RandomLevel(fuzzer).get());
        // Draws of 1, 2 and 3 give Kept and 0 gives Any, so about three cases in four take Kept.
        const auto types = fuzzer.random.Below(4) ? Fuzzer::Types::Kept : Fuzzer::Types::Any;
        ASSERT_TRUE(engine::WriteTextFile(folder + "/Damaged.sandbox",
                                          fuzzer.Mutate(fuzzer.Mutate(level, types).ToText())));
        const auto damaged = SandboxLayout::LoadLegacy(folder, "Damaged");
        if (!damaged) return;
        LevelViewer::Open("", damaged, fuzzer.random.Below(2) == 0);
        TryRun();
        ExpectSoundView();
    });
}

TEST_F(FuzzedFiles, Slots) {
    Trial::PlayCases([](Fuzzer& fuzzer) {
        const auto level = RandomLevel(fuzzer);
        LevelViewer::Open("", level, false);
        const std::string folder = BridgeSaveSlots::GetDirectoryForSaveSlot();
        const std::string name = BridgeSaveSlots::GetReservedSlotFilename(folder, ReservedSlot::AUTOSAVE);
        BridgeSaveSlotData slot = BridgeSaveSlots::Create(name, "Mine");
        // The bridge is stored as bytes within the slot, so it is damaged on its own before the
        // slot is serialized. The slot's bytes are damaged again when written, which can hit the
        // fields around the bridge as well.
        slot.m_Bridge = fuzzer.Mutate(fuzzer.MutateRecord(level->m_Bridge).SerializeBinary());
        ASSERT_TRUE(BridgeSaveSlots::Write(folder, name, fuzzer.Mutate(slot.SerializeBinary())));
        SetShown(*Ui().m_LoadBridge, true);
        engine::Driver::RunFrames(5, 0.1);
        // Click returns an empty text when it worked. Otherwise there was no slot to load, and the
        // panel is hidden here so that the run doesn't start beneath it.
        if (!engine::Driver::Click("LoadBridge/LoadButton").empty()) SetShown(*Ui().m_LoadBridge, false);
        TryRun();
        ExpectSoundView();
        // The bridge that is now in the level, damaged or not, must still be fit for saving.
        ASSERT_TRUE(BridgeSaveSlots::SaveReserved(folder, ReservedSlot::BUDGET));
    });
}

TEST_F(FuzzedFiles, WorkshopDownloads) {
    Workshop::Init();
    PersistentWorkshopItem level;
    level.definition = std::make_shared<ResponseData::Item>();
    level.definition->id = "i1";
    level.definition->title = "Creek";
    PersistentWorkshopCampaign campaign;
    campaign.definition = std::make_shared<ResponseData::Campaign>();
    campaign.definition->id = "c1";
    // The campaign shares the level's definition, so both files describe the same item i1.
    campaign.definition->items = {level.definition};
    Trial::PlayCases([&](Fuzzer& fuzzer) {
        // The level is damaged before it is zipped, so the archive is whole and the game gets as
        // far as the level inside. Damage to the archive comes from the mutation of the whole item
        // below.
        level.payloadData = Utils::ZipPayload(CreateMutatedLevel(fuzzer));
        level.previewData = fuzzer.Mutate(*engine::ReadFile(engine::ContentPath("LevelThumbnails/1-01.png")));
        const std::string folder = engine::PersistentPath(Workshop::m_WorkshopCache);
        ASSERT_TRUE(
            engine::WriteFile(engine::JoinPath(folder, "levels/i1"), fuzzer.Mutate(level.SerializeBinary())));
        ASSERT_TRUE(engine::WriteFile(engine::JoinPath(folder, "campaigns/c1"),
                                      fuzzer.Mutate(campaign.SerializeBinary())));
        // Init runs again now that the damaged files are in place; the first call came before they
        // were written.
        Workshop::Init();
        GoTo(GameState::MAIN_MENU);
        Ui().m_Workshop->Open();
        engine::Driver::RunFrames(5, 0.1);
        Ui().m_Workshop->Close(false);
        engine::Driver::RunFrames(5, 0.1);
        // Goes through all stored items instead of asking for i1, since a damaged file may have
        // been dropped or changed. The first one that starts is played and ends the case, so the
        // loop doesn't go on over the items after the game has moved to a level.
        for (const auto& [id, stored] : PersistentWorkshopItems::m_Items.All()) {
            // The classic levels ship with the game, and are whole.
            if (id.starts_with("classic") || !CampaignWorkshop::StartLevel(stored.definition, nullptr))
                continue;
            CampaignWorkshop::PostLoadStateTransition();
            engine::Driver::RunFrames(10, 0.1);
            TryRun();
            ExpectSoundView();
            return;
        }
    });
}

TEST_F(FuzzedFiles, Profile) {
    Profile::m_PlayedTutorial = true;
    GoTo(GameState::MAIN_MENU);
    const std::string names[] = {Profile::DEFAULT_PROFILE_NAME,
                                 Profile::DEFAULT_PROFILE_CAMPAIGN_PROGRESS_NAME,
                                 Profile::DEFAULT_PROFILE_LEADERBOARDS_PROGRESS_NAME};
    Trial::PlayCases([&](Fuzzer& fuzzer) {
        // One entry each in the scores and the progress gives the saved files something to damage
        // beyond empty lists. They are set in every case because loading the previous case's files
        // may have replaced them.
        LeaderBoards::m_CachedBestScores = {{"x", {}}};
        Campaign::m_CampaignProgress.AddLevel("x");
        ASSERT_TRUE(Profile::Save() && Profile::SaveCampaignProgress() &&
                    Profile::SaveLeaderboardsProgress());
        for (const std::string& name : names)
            MutateFile(engine::PersistentPath(std::string(Profile::SAVE_DIRECTORY) + "/" + name), fuzzer);
        Profile::Init();
        Profile::Load();
        Profile::LoadCampaignProgress();
        Profile::LoadLeaderboardsProgress();
        // Loading alone would just fill the fields. Applying them, and then opening the settings,
        // puts the damaged values to use.
        Profile::Apply();
        Profile::ApplyStoredBindings();
        engine::Driver::RunFrames(3, 0.1);
        Ui().m_Settings->Open();
        engine::Driver::RunFrames(5, 0.1);
        Ui().m_Settings->Close();
        engine::Driver::RunFrames(5, 0.1);
    });
}

TEST_F(FuzzedFiles, Exports) {
    GameManager::SetGameMode(GameMode::SANDBOX);
    const std::string folder = engine::PersistentPath("") + "/";
    Trial::PlayCases([&](Fuzzer& fuzzer) {
        Sandbox::StartNewSandbox("Western");
        GoTo(GameState::SANDBOX);
        CustomShapeProxy shape;
        shape.m_Scale = {1.0f, 1.0f, 1.0f};
        shape.m_Mass = 30.0f;
        // The fourth point, (1, 1), lies below the line from (3, 2) to (0, 2), so the outline is
        // concave: a valid shape, but harder to handle than a convex one. The pin at (0.5, 0.5) is
        // inside it.
        shape.m_PointsLocalSpace = {{0.0f, 0.0f}, {3.0f, 0.0f}, {3.0f, 2.0f}, {1.0f, 1.0f}, {0.0f, 2.0f}};
        shape.m_StaticPins = {{0.5f, 0.5f, 0.0f}};
        Common::File::Serialize::WriteToJsonFile(folder + "shape", shape);
        ASSERT_TRUE(SandboxCustomCamera::Serialize(folder, "view"));
        // The shape was written under its bare name, while the camera's file name gets an
        // extension, so that one has to be asked for.
        MutateFile(folder + "shape", fuzzer);
        MutateFile(folder + SandboxCustomCamera::AddFileExtension("view"), fuzzer);
        CustomShapes::Import("shape");
        SandboxCustomCamera::TryLoad(folder, "view");
        engine::Driver::RunFrames(3);
        // Checked before the run, while the view is still the one that the damaged camera file may
        // have set.
        ExpectSoundView();
        TryRun();
    });
}

TEST_F(FuzzedFiles, Campaigns) {
    Workshop::Init();
    Trial::PlayCases([&](Fuzzer& fuzzer) {
        // Saved again in every case, so that damage doesn't pile up from one case to the next.
        ASSERT_TRUE(CampaignLayout::Save("Mine", "", "Title", "Text", "Won", {"i1", "i2", "i3"}));
        MutateFile(engine::JoinPath(CampaignLayout::GetSavePath(), "Mine.campaign"), fuzzer);
        GoTo(GameState::MAIN_MENU);
        Ui().m_Workshop->Open();
        engine::Driver::RunFrames(5, 0.1);
        // The result is dropped on purpose: the case goes on whether or not the tab could be
        // clicked.
        static_cast<void>(engine::Driver::Click("Workshop/MyCampaignsTabButton"));
        engine::Driver::RunFrames(3, 0.1);
        Ui().m_Workshop->Close(false);
        engine::Driver::RunFrames(5, 0.1);
    });
}

}  // namespace
