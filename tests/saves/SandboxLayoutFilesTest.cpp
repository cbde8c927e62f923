/*
 * Checks how levels of the sandbox are named, saved, listed, opened and deleted, first with files
 * alone and then together with a fake cloud. The levels differ in their theme, and WhatIsOpen puts
 * theme, name and file into one text, which shows at once whether a load has replaced all three or
 * left them alone. This matters because the next save goes to the name of the open level. Many
 * tests therefore try something that fails and then check that the text is the same as before.
 */
#include <cerrno>
#include <stdexcept>

#include "engine/core/Files.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "foundation/Prefabs.h"
#include "foundation/Serialize.h"
#include "level/Sandbox.h"
#include "level/SandboxCustomCamera.h"
#include "level/themes/Theme.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/game/Game.h"
#include "tests/online/FakeGameServices.h"
#include "ui/GameUI.h"
#include "ui/popups/Panel_Status.h"
#include "ui/popups/PopUpWarning.h"
#include "view/Cameras.h"

using engine::Bytes;
using Names = std::vector<std::string>;

namespace {

// Doesn't change the name, so a test can also reach places outside of the folder with "../".
std::string InSaveFolder(const std::string& name) {
    return engine::JoinPath(SandboxLayout::GetSavePath(), name);
}

// The bytes of a level with this theme. The theme tells in these tests which level is open.
Bytes LevelIn(const std::string& theme) {
    // Starts from a level that comes with the game, so that everything apart from the theme is
    // complete.
    const auto level = SandboxLayout::Load(engine::ContentPath("Levels"), "FirstBridge");
    level->m_ThemeStubKey = theme;
    return level->SerializeBinary();
}

// Returns theme, name and file of the level that is open.
std::string WhatIsOpen() {
    return Theme::Stub().m_ThemeName + " as " + Sandbox::m_CurrentLayoutName + " in " +
           Sandbox::m_CurrentLayoutFileName;
}

// Gives "name|file" for each slot, because the two can differ.
Names Listed(const SaveSlotMetaData::List& slots) {
    Names names;
    for (const SaveSlotMetaData& slot : slots) names.push_back(slot.m_DisplayName + "|" + slot.m_Filename);
    return names;
}

}  // namespace

class LayoutFiles : public Game {};

TEST_F(LayoutFiles, AreNamedByThePlayerAndStayInTheirFolder) {
    Sandbox::StartNewSandbox("Western");
    // The file is named after the second argument, and the key in the first is just remembered.
    // "c.Layout" gets another extension, since capitals matter there, and "/tmp/d" becomes "tmpd".
    for (const char* name : {"My Level", "b.layout", "c.Layout", "../../out", "/tmp/d"})
        EXPECT_TRUE(Sandbox::Save("key.layout", name));
    EXPECT_EQ(SandboxLayout::GetLayoutFileInfos(),
              (Names{"....out.layout", "My Level.layout", "b.layout", "c.Layout.layout", "tmpd.layout"}));
    EXPECT_EQ(engine::ReadFile(InSaveFolder("My Level.layout")),
              SandboxLayout::SerializeToProxies()->SerializeBinary());
    // Nothing usable is left of these names, so there is no file to write to.
    for (const char* name : {"", "..", "/"}) EXPECT_FALSE(SandboxLayout::Save("key.layout", name));
    EXPECT_FALSE(SandboxLayout::Write("../out.layout", LevelIn("Volcano")));

    // A level that could be loaded, so that it is the path that keeps it closed and not its
    // content.
    ASSERT_TRUE(engine::WriteFile(InSaveFolder("../secret.layout"), LevelIn("Volcano")));
    Sandbox::LoadLayout("../secret.layout", "../secret");
    // The name of the last successful save is still there, with its slashes, although the file has
    // none.
    EXPECT_EQ(WhatIsOpen(), "Western as /tmp/d in key.layout");
}

// Files that a player has renamed, with characters that the game itself wouldn't use.
TEST_F(LayoutFiles, WhatIsListedOpensAndGoesWhateverItIsCalled) {
    ASSERT_TRUE(engine::CreateFolder(SandboxLayout::GetSavePath()));
    for (const std::string name : {"a<b", "c: d?", "e*f", "g\\h|"}) {
        ASSERT_TRUE(engine::WriteFile(InSaveFolder(name + ".layout"), LevelIn("Volcano")));
        SandboxLayout::RefreshSlotMetaData();
        ASSERT_EQ(Listed(SandboxLayout::m_SlotMetaData), Names{name + "|" + name + ".layout"});
        Sandbox::LoadLayout(name + ".layout", name);
        EXPECT_EQ(WhatIsOpen(), "Volcano as " + name + " in " + name + ".layout");
        EXPECT_TRUE(Sandbox::Save(name + ".layout", name));
        // Saving has to replace the file with the odd name. A second file under a tidier name
        // would leave the player with two levels.
        EXPECT_EQ(SandboxLayout::GetLayoutFileInfos().size(), 1u);
        EXPECT_TRUE(SandboxLayout::Delete(name + ".layout", name));
        EXPECT_TRUE(SandboxLayout::GetLayoutFileInfos().empty());
    }
}

TEST_F(LayoutFiles, AFailedSaveSaysSoAndKeepsTheChanges) {
    Sandbox::StartNewSandbox("Western");
    ASSERT_TRUE(Sandbox::Save("a.layout", "A"));
    Sandbox::m_UnsavedChanges = true;
    // a folder with the file's name prevents saving
    ASSERT_TRUE(engine::CreateFolder(InSaveFolder("B.layout")));
    EXPECT_FALSE(Sandbox::Save("b.layout", "B"));
    EXPECT_TRUE(Sandbox::m_UnsavedChanges);
    EXPECT_TRUE(PopUpWarning::IsActive());
    // A failed save under a new name must not rename the open level.
    EXPECT_EQ(WhatIsOpen(), "Western as A in a.layout");

    const auto saved = engine::ReadFile(InSaveFolder("A.layout"));
    // Makes 501 vehicles, as both 0 and 500 are counted. That is more than Save accepts.
    for (int i = 0; i <= 500; i++) Vehicles::CreateVehicle(Prefabs::Instance().m_Vespa, {}, {}, "");
    EXPECT_EQ(Sandbox::Save("a.layout", "A").Result().error, E2BIG) << "it couldn't be opened again";
    // The refusal has to come before the old file is touched.
    EXPECT_EQ(engine::ReadFile(InSaveFolder("A.layout")), saved);

    Sandbox::StartNewSandbox("Savanna");
    // A new level has neither name nor file yet, so both places in the text are empty.
    EXPECT_EQ(WhatIsOpen(), "Savanna as  in ");
}

// A level that can't be loaded must not give its name to the one that stays open. Saving would overwrite its
// file.
TEST_F(LayoutFiles, OnlyALevelThatLoadsGivesItsName) {
    Bytes cut = LevelIn("Savanna");
    // Keeps the beginning of a real level, so reading starts well and then runs out of bytes.
    cut.resize(60);
    for (const auto& [name, bytes] : {std::pair{"Good .layout", LevelIn("Volcano")},
                                      {"Cut.layout", cut},
                                      {"Empty.layout", {}},
                                      {"Nowhere.layout", LevelIn("")}})
        ASSERT_TRUE(SandboxLayout::Write(name, bytes));
    SandboxLayout::RefreshSlotMetaData();
    // The space before the extension belongs to the file's name but not to the name that is shown,
    // so both have to be carried along separately.
    ASSERT_TRUE(SandboxLayout::SlotExistsUsingDisplayName("Good"));
    Sandbox::LoadLayout("Good .layout", "Good");

    // The first two cause an exception, which is logged once with the given words. For the others,
    // null means that no "Caught" may be in the log.
    for (const auto& [name, warning] : {std::pair{"Cut", "in SandboxLayoutLoadProcessBytes: "},
                                        {"Missing", "in SandboxLayoutData::LoadAsync "},
                                        {"Empty", nullptr},
                                        {"Nowhere", nullptr}}) {
        Sandbox::LoadLayout(name, name);
        EXPECT_EQ(WhatIsOpen(), "Volcano as Good in Good .layout");
        EXPECT_EQ(TakeLogged(warning ? warning : "Caught"), warning ? 1 : 0) << name;
        // The player is warned in each of the four cases. The warning is closed here so that the
        // next one is seen on its own.
        EXPECT_EQ(engine::Driver::Click("PopUpWarning/OkButton"), "") << name;
    }
    EXPECT_FALSE(SandboxLayout::Load(SandboxLayout::GetSavePath(), "Cut"));
    EXPECT_EQ(TakeLogged("Caught exception in SandboxLayoutData::Load "), 1);
    EXPECT_TRUE(Sandbox::Save("cut.layout", "Cut"));
    // The player may save under the name of a file that can't be read. Its bytes are moved aside
    // and not lost.
    EXPECT_EQ(engine::ReadFile(InSaveFolder("Cut.layout.damaged")), cut);
}

TEST_F(LayoutFiles, ALevelThatBreaksOffHalfBuiltHasNoNameToBeSavedUnder) {
    Sandbox::StartNewSandbox("Western");
    ASSERT_TRUE(Sandbox::Save("a.layout", "A"));
    const auto level = SandboxLayout::Load(SandboxLayout::GetSavePath(), "A");
    // too long for a text in a file, so computing the hash fails
    level->m_Workshop.m_Title.assign(70'000, 'x');
    // The exception leaves the function after the loading has begun, unlike the failures that are
    // caught in the test before.
    EXPECT_THROW(Sandbox::OnLoadAsyncComplete("b.layout", "B", level), std::length_error);
    // Name and file are both cleared. With either "A" or "B" still in place, the next save could
    // put a mixture of two levels into that file.
    EXPECT_EQ(WhatIsOpen(), "Western as  in ");
}

TEST_F(LayoutFiles, OldLevelsAndViewsAreTextFiles) {
    const std::string folder = SandboxLayout::GetSavePath();
    // The folder doesn't exist yet, so there is nothing to read and no place to write to.
    EXPECT_FALSE(SandboxLayout::LoadLegacy(folder, "Old"));
    EXPECT_FALSE(SandboxCustomCamera::Serialize(folder, "View"));
    ASSERT_TRUE(engine::CreateFolder(folder));
    SandboxLayoutData old;
    // A number to recognize the level by when it is read again.
    old.m_Version = 3;
    Common::File::Serialize::WriteToJsonFile(InSaveFolder("Old.sandbox"), old);
    EXPECT_EQ(SandboxLayout::LoadLegacy(folder, "Old")->m_Version, 3);

    const engine::Vector3 place = Cameras::MainTransform().Position();
    Cameras::SetOrthographicSize(7.0f);
    EXPECT_EQ(SandboxCustomCamera::Serialize(folder, "View"), InSaveFolder("View.camera"));
    // Position and size are changed in between, so that the values below can come just from the
    // file.
    Cameras::MainTransform().SetPosition({});
    Cameras::SetOrthographicSize(3.0f);
    SandboxCustomCamera::TryLoad(folder, "View");
    EXPECT_EQ(Cameras::MainTransform().Position(), place);
    EXPECT_EQ(Cameras::GetOrthographicSize(), 7.0f);

    for (const char* name : {"Old.sandbox", "View.camera"})
        ASSERT_TRUE(engine::WriteTextFile(InSaveFolder(name), "{"));
    EXPECT_FALSE(SandboxLayout::LoadLegacy(folder, "Old"));
    EXPECT_FALSE(SandboxCustomCamera::Deserialize(InSaveFolder("View")));
    EXPECT_EQ(TakeLogged("Caught "), 2);
}

// "X" is newer in the cloud, "Y" is newer here, "Z" exists only in the cloud and "Here" only here.
class LayoutsInTheCloud : public GameNotStarted {
  protected:
    void SetUp() override {
        // A tick is 100 nanoseconds, so a day has 86,400 times 10,000,000 of them. Files written
        // during the test are older than this and newer than the 1 below.
        const int64_t tomorrow = engine::Time::UtcTicks() + 864'000'000'000;
        cloud.files["x.layout"] = {LevelIn("Volcano"), "X", tomorrow};
        cloud.files["y.layout"] = {LevelIn("Savanna"), "Y", 1};
        cloud.files["z.layout"] = {LevelIn("Steampunk"), "Z", 1};
        // The cloud answers at once while the game starts, so that its files are known afterwards.
        // Later answers wait for Settle, which lets the tests look at the time in between.
        cloud.answersAtOnce = true;
        Boot();
        cloud.answersAtOnce = false;
        for (const char* name : {"X.layout", "Y.layout", "Here.layout"})
            ASSERT_TRUE(SandboxLayout::Write(name, LevelIn("Western")));
    }
    // The status panel is shown while a level is being downloaded.
    static bool IsWaiting() { return GameUI::m_Instance->m_Status->Object().IsActiveInTree(); }

    FakeGameServices cloud;
};

TEST_F(LayoutsInTheCloud, TheNewerCopyIsLoadedAndEachIsListedOnce) {
    // A level in both places is matched by its name, "X", and listed with the key from the cloud,
    // "x.layout". "Here" has no key and is listed with its file.
    const Names all{"X|x.layout", "Y|y.layout", "Z|z.layout", "Here|Here.layout"};
    SandboxLayout::RefreshSlotMetaData();
    EXPECT_EQ(Listed(SandboxLayout::m_SlotMetaData), all);
    EXPECT_EQ(Listed(SaveSlotMetaData::GetSandboxSaveSlotFileInfos()), all);
    SandboxLayout::RemoveSlotMetaData("z.layout");
    EXPECT_FALSE(SandboxLayout::SlotExistsUsingDisplayName("Z"));

    Sandbox::LoadLayout("y.layout", "Y");
    // The file here is newer, so it is opened without waiting for the cloud.
    EXPECT_FALSE(IsWaiting());
    Sandbox::LoadLayout("x.layout", "X");
    EXPECT_TRUE(IsWaiting());
    // Until the download has arrived, the old level stays open under its own name and can be
    // saved.
    EXPECT_EQ(WhatIsOpen(), "Western as Y in y.layout");
    cloud.Settle();
    EXPECT_EQ(WhatIsOpen(), "Volcano as X in x.layout");

    // Each level in the cloud has a key. A new level must not use that of the level before.
    Sandbox::StartNewSandbox("ZenGardens");
    EXPECT_TRUE(Sandbox::Save("b.layout", "B"));
    // Saves with the remembered key, which has to be "b.layout" by now. If it were still
    // "x.layout", the new level would replace "X" in the cloud.
    EXPECT_TRUE(Sandbox::Save(Sandbox::m_CurrentLayoutFileName, Sandbox::m_CurrentLayoutName));
    cloud.Settle();
    EXPECT_EQ(cloud.files["x.layout"].bytes, LevelIn("Volcano"));
    EXPECT_EQ(cloud.files["b.layout"].bytes, engine::ReadFile(InSaveFolder("B.layout")));
}

TEST_F(LayoutsInTheCloud, LateAndFailedAnswersChangeNothing) {
    Sandbox::LoadLayout("x.layout", "X");
    // This level opens at once, while "X" is still on its way. When "X" arrives, it must not
    // replace what the player has chosen since.
    Sandbox::LoadLayout("Here.layout", "Here");
    cloud.Settle();
    // From here on the cloud answers with an error, so the level that exists just there can't be
    // opened.
    cloud.status = engine::CloudStatus::TimeoutError;
    Sandbox::LoadLayout("z.layout", "Z");
    cloud.Settle();
    engine::Driver::RunSeconds(0.5);
    EXPECT_EQ(WhatIsOpen(), "Western as Here in Here.layout");
    // The panel has to go after a failure too, or the player would go on waiting for nothing.
    EXPECT_FALSE(IsWaiting());
}
