/*
 * Drives the level editor's edit panels through simulated clicks, keys and drags, then checks what
 * the fields show and what became of the level. A typical test selects an object, which opens the
 * panel of its kind, makes an edit, and compares the result with the undo steps, sounds and
 * unsaved changes it should have caused. Those three are collected as the test goes on: Steps()
 * counts from its previous call, and TakeUnsaved() is called before an edit to discard what came
 * earlier. The order of these calls therefore matters as much as the edits. EachEdit extends the
 * fixture to compare whole serialized levels across undo and redo.
 */
#include "tests/ui/sandbox/EditPanels.h"

#include "engine/picking/BoxCollider.h"
#include "engine/picking/MeshCollider.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"
#include "engine/render/Line.h"
#include "engine/text/Texts.h"
#include "engine/ui/Interface.h"
#include "engine/ui/InterfaceCheck.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/GameManager.h"
#include "foundation/Prefabs.h"
#include "level/objects/FlyingObjects.h"
#include "level/objects/Pillars.h"
#include "level/objects/Platforms.h"
#include "level/objects/Rocks.h"
#include "level/objects/SupportPillars.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/water/WaterBlocks.h"
#include "sim/water/WaterRuler.h"
#include "ui/sandbox/fields/SandboxInputField.h"
#include "view/Cameras.h"

using namespace engine;
using Kind = SandboxItemType;

TEST_F(EditPanels, ShowWhatIsSelectedAndWhatUndoMakesOfIt) {
    SelectFirst(Kind::ROCK);
    EXPECT_EQ(Shown("InputFieldPosX") + " " + Shown("InputFieldScaleY"), "20.50 80%");
    EXPECT_TRUE(Widget("FlipToggle").Get<Toggle>()->IsOn());
    // Selecting alone must not add an undo step.
    EXPECT_EQ(Steps(), 0);

    Type("InputFieldScaleY", "150");
    // Undo is called directly while the panel is open, so the field has to follow the level back
    // from 150% to 80% without a new selection.
    SandboxUndo::PrevSnapShot();
    EXPECT_EQ(Shown("InputFieldScaleY"), "80%");

    // Selects another object of the same kind while the panel is open.
    Select(*WaterBlocks::m_WaterBlocks[0]);
    EXPECT_EQ(Shown("InputFieldHeight"), "3.00 m");
    SandboxSelectionSet::ForceSelection(WaterBlocks::m_WaterBlocks[1]->m_SandboxItem);
    // The selection was set directly rather than through a click, so the panel gets a frame to
    // notice it before the field is read.
    Driver::RunFrames();
    EXPECT_EQ(Shown("InputFieldHeight"), "2.00 m");
}

// Changes every field and every toggle of the editor's panels, each as a step of undo of its own.
class EachEdit : public EditPanels {
  protected:
    // Returns the level as saved bytes, so that comparing two results catches a side effect on
    // anything the serializer writes, not only on the value that was edited.
    static Bytes Level() { return SandboxLayout::SerializeToProxies()->SerializeWithoutBridgeBinary(); }

    // Makes this edit and then another one (F flips a vehicle). Undo has to take back one at a time, and redo
    // to bring back one at a time.
    static void ExpectOwnStep(const std::string& what, const std::function<void()>& edit) {
        SCOPED_TRACE(what);
        const Bytes before = Level();
        edit();
        const Bytes between = Level();
        // An edit without effect would leave the comparisons below with nothing to tell apart.
        EXPECT_FALSE(between == before);
        // The flip acts on the selection, so a vehicle has to be selected first, whatever the edit
        // left selected.
        Select(*Vehicles::m_Vehicles[0]);
        Driver::PressKey(LetterKey('F'));
        const Bytes after = Level();
        // The first Z may take back only the flip, the second only the edit. If both shared a
        // step, the first Z would land on "before"; if the edit made two steps, the second Z would
        // stop halfway.
        for (const Bytes& level : {between, before}) {
            Driver::PressKey(LetterKey('Z'));
            EXPECT_TRUE(Level() == level);
        }
        for (const Bytes& level : {between, after}) {
            Driver::PressKey(LetterKey('Y'));
            EXPECT_TRUE(Level() == level);
        }
        // Leaves the level as it was found, so that the next edit starts from the same state.
        for (int i = 0; i < 2; i++) Driver::PressKey(LetterKey('Z'));
    }

    // Types another number and ends the typing with Return or with a click on the left bank, in turns.
    void TypeAnotherNumber(Kind kind, const SceneObject& field) {
        SelectFirst(kind);
        const TextField& text = *field.GetBelow<TextField>();
        const std::string before = text.Text();
        Click(text.Object());
        Driver::PressKey(KeyCode::Delete);
        // The first digit decides, so that the new number differs from the old one: "20.50"
        // becomes 3, while "3.00 m" becomes 4.
        Driver::Type(before.starts_with('3') ? "4" : "3");
        // Lives in the fixture because each call handles one field. It is switched before use, so
        // the first field ends with a click, the second with Return, and so on.
        m_EndsByClick = !m_EndsByClick;
        if (m_EndsByClick)
            ClickAt({-3.0f, 4.0f});
        else
            Driver::PressKey(KeyCode::Return);
        // The click on the bank can change the selection, so the edited object is selected again
        // before its field is read.
        SelectFirst(kind);
        EXPECT_NE(text.Text(), before);
    }

    bool m_EndsByClick = false;
};

TEST_F(EachEdit, IsUndoneAlone) {
    // Counts through the enum's values, which works only while they run from 0 without gaps and
    // PILLAR is the last. A kind added after it would not be visited.
    for (int type = 0; type <= static_cast<int>(Kind::PILLAR); type++) {
        const Kind kind = static_cast<Kind>(type);
        if (kind == Kind::SUPPORT_PILLAR) continue;  // undo can't take back its edits
        SelectFirst(kind);
        const SceneObject& panel = *Ui().m_SandboxMenu->GetActiveSubMenu();
        for (const SandboxInputField* field : panel.GetAllBelow<SandboxInputField>())
            ExpectOwnStep(panel.name + "/" + field->Object().name,
                          [&] { TypeAnotherNumber(kind, field->Object()); });
        for (const Toggle* toggle : panel.GetAllBelow<Toggle>())
            if (toggle->IsInteractable())
                ExpectOwnStep(panel.name + "/" + toggle->Object().name, [&] {
                    // ExpectOwnStep ends with a vehicle selected, so every edit has to bring its
                    // own panel back first.
                    SelectFirst(kind);
                    Click(toggle->Object());
                });
    }
}

TEST_F(EditPanels, EscapeLeavesAFieldBeforeItOpensTheMenu) {
    SelectFirst(Kind::ROCK);
    Click("InputFieldPosX/InputField");
    Driver::Type("7");
    // Drops the typed 7 and leaves the field: the old value returns and no step is added. Only the
    // second Escape, with no field being edited, reaches the pause menu.
    Driver::PressKey(KeyCode::Escape);
    EXPECT_EQ(Shown("InputFieldPosX"), "20.50");
    EXPECT_EQ(Steps(), 0);
    EXPECT_FALSE(GameManager::IsPaused());
    Driver::PressKey(KeyCode::Escape);
    EXPECT_TRUE(GameManager::IsPaused());
}

TEST_F(EditPanels, EachFitsItsColumnInEveryLanguage) {
    const auto check = [](const std::string& what) {
        for (const std::string& language : Texts::Languages()) {
            Texts::SetLanguage(language);
            // The language is switched first, then the interface is told, then a frame runs, so
            // that the check sees the new words laid out.
            GameUI::OnLanguageChanged();
            Driver::RunFrames();
            for (const std::string& fault : CheckInterface())
                ADD_FAILURE() << what << " " << language << ": " << fault;
        }
    };
    // Desktop has to come first, because the screen size set for the phone is not put back before
    // the loop ends.
    for (const bool isPhone : {false, true}) {
        SCOPED_TRACE(isPhone ? "phone" : "desktop");
        Device::SetPhone(isPhone);
        if (isPhone) Screen::SetSize(1792, 828);
        for (int kind = 0; kind <= static_cast<int>(Kind::PILLAR); kind++) {
            SelectFirst(static_cast<Kind>(kind));
            check(Ui().m_SandboxMenu->GetActiveSubMenu()->name);
        }
        // These two panels open from buttons in the vehicle's own panel, so selecting each kind
        // does not reach them.
        for (const char* button : {"ButtonPhysics", "ButtonCheckpoints"}) {
            SelectFirst(Kind::VEHICLE);
            Click(button);
            check(button);
        }
    }
}

TEST_F(EditPanels, ACopyLandsBesideItsOriginalAndIsDeletedAgain) {
    const auto size = [](const Collider* collider) { return collider->WorldBounds().Size(); };
    const Vector3 balloon = size(FlyingObjects::m_FlyingObjects[0]->m_MeshCollider);
    const struct {
        const Component* original;
        const char *copyButton, *deleteButton;
        // Where the copy should land, relative to its original. Most rows take it from the size of
        // the object's collider, so the expectation follows the prefab.
        Vector2 offset;
        const char* sound = "ui_build_generic_place";
        // How many undo steps the copying adds. Only the support pillar differs, with 0, although
        // deleting its copy below does add one.
        int steps = 1;
    } cases[] = {
        {TerrainIslands::m_Terrains[1], "Duplicate", "Delete", {4.0f, 0.0f}, "ui_build_terrain_place"},
        {Rocks::m_Rocks[0],
         "Duplicate",
         "Delete",
         {size(Rocks::m_Rocks[0]->m_MeshCollider).x, 0.0f},
         "ui_build_terrain_place"},
        {FlyingObjects::m_FlyingObjects[0],
         "Duplicate",
         "Delete",
         {balloon.x, -balloon.y / 2.0f},
         "ui_build_terrain_place"},
        {Platforms::m_Platforms[0],
         "DuplicateButton",
         "DeleteButton",
         {1.0f, -1.0f},
         "ui_build_terrain_place"},
        {Pillars::m_Pillars[0], "Duplicate", "Delete", {size(Pillars::m_Pillars[0]->m_BoxCollider).x, 0.0f}},
        {SupportPillars::m_SupportPillars[0],
         "Duplicate",
         "Delete",
         {size(SupportPillars::m_SupportPillars[0]->m_MeshCollider).x, 0.0f},
         "ui_build_generic_place",
         0},
        {Vehicles::m_Vehicles[0],
         "ButtonDuplicate",
         "ButtonDelete",
         {Vehicles::m_Vehicles[0]->m_StaticBoundingBox->m_Size.x, 0.0f}},
        {ZedAxisVehicles::m_Vehicles[0],
         "ButtonDuplicate",
         "ButtonDelete",
         {ZedAxisVehicles::m_Vehicles[0]->m_BoxCollider->m_Size.x, 0.0f}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.original->Object().name);
        Select(*c.original);
        TakeUnsaved();
        Click(c.copyButton);
        // A Ref, because the object is destroyed further down and the check after that needs to
        // see the reference become empty.
        const Ref<SandboxItem> copy = &Selected<SandboxItem>();
        EXPECT_GT(c.offset.x, 0.4f);  // or the copy would cover its original
        EXPECT_NEAR(Distance(SelectedPosition().XY(), c.original->GetTransform().Position().XY() + c.offset),
                    0.0f, 1e-3f);
        EXPECT_EQ(TakeSounds(), Sounds{c.sound});
        EXPECT_EQ(Steps(), c.steps);
        EXPECT_TRUE(TakeUnsaved());

        // Where another object of its kind would hide it, a copy goes on, and the view with it. The editor
        // speaks of land vehicles that overlap.
        const Vector2 place = SelectedPosition().XY(), way(copy->m_Type == Kind::VEHICLE ? 0.0f : 2.0f, 0.0f);
        // The shift of 0.04 means that the first copy is no longer exactly at "place", yet it must
        // still count as being in the way.
        copy->GetTransform().Translate(Vector3(0.04f, 0.0f, 18.0f));  // a run leaves aircraft at such a depth
        Select(*c.original);
        // Moves the view far off, so that the new copy can only be on screen if the camera went
        // after it. The second of running time below lets it arrive.
        Cameras::MainTransform().Translate(Vector2(-50.0f, 30.0f));
        Click(c.copyButton);
        EXPECT_NEAR(Distance(SelectedPosition().XY(), place + way), 0.0f, 1e-3f);
        Driver::RunSeconds(1.0);
        const Vector2 middle = OnScreen(Selected<SandboxItem>().Bounds().center.XY());
        // The copy's middle must be inside the screen and must not lie under a part of the
        // interface.
        EXPECT_TRUE(Rect::FromCorners({}, Screen::Size()).Contains(middle) && HitTest(middle).empty());
        SandboxSelectionSet::Delete();
        Select(*copy);
        // Discards the steps of the second copy and its removal, so that the count below covers
        // the delete button alone.
        Steps();

        Click(c.deleteButton);
        EXPECT_FALSE(copy);
        EXPECT_EQ(TakeSounds(), Sounds{"ui_build_delete"});
        EXPECT_EQ(Steps(), 1);
    }
}

TEST_F(EditPanels, AFlipByKeyOrByClickIsAStepOfUndo) {
    const struct {
        Kind kind;
        bool (*isFlipped)();
    } cases[] = {
        {Kind::ROCK, [] { return Selected<Rock>().IsFlipped(); }},
        {Kind::PLATFORM, [] { return Selected<Platform>().m_Flipped; }},
        {Kind::VEHICLE_STOP_TRIGGER,
         [] { return Selected<VehicleStopTrigger>().m_PoleAndFlag->transform.LocalScale().x < 0.0f; }},
        {Kind::VEHICLE, [] { return Selected<Vehicle>().m_Flipped; }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(static_cast<int>(c.kind));
        SelectFirst(c.kind);
        const bool before = c.isFlipped();
        TakeUnsaved();
        Driver::PressKey(LetterKey('F'));
        EXPECT_NE(c.isFlipped(), before);
        EXPECT_EQ(Steps(), 1);
        // The key makes a sound for each of these kinds except the vehicle, which flips silently.
        EXPECT_EQ(TakeSounds().empty(), c.kind == Kind::VEHICLE);
        EXPECT_TRUE(TakeUnsaved());

        Click("FlipToggle");
        EXPECT_EQ(c.isFlipped(), before);
        // The empty result means that the click was delivered, yet the toggle must ignore it. That
        // is why two clicks give one step and one sound.
        EXPECT_EQ(Driver::Click("FlipToggle", 1), "");  // only the left button works a toggle
        EXPECT_EQ(Steps(), 1);
        EXPECT_EQ(TakeSounds(), Sounds{"ui_settings_toggle"});
    }
}

TEST_F(EditPanels, RocksAndFlyingObjectsGoRoundTheirLooks) {
    const Prefabs& prefabs = Prefabs::Instance();
    for (const auto& [kind, looks] : {std::pair(Kind::ROCK, prefabs.m_Rocks.size()),
                                      {Kind::FLYING_OBJECT, prefabs.m_FlyingObjects.size()}}) {
        SelectFirst(kind);
        const std::string first = Driver::TextOf("CycleVariant");
        const Vector3 place = SelectedPosition();
        const size_t items = SandboxItems::m_Items.size();
        TakeUnsaved();
        for (size_t i = 1; i <= looks; i++) {
            Click("CycleVariant");
            // The first look may return only with the last click. With 3 looks, clicks 1 and 2
            // must show another text and click 3 the first again.
            EXPECT_EQ(Driver::TextOf("CycleVariant") == first, i == looks);
        }
        EXPECT_EQ(SelectedPosition(), place);
        // A change of look must not leave an extra object behind or lose the old one.
        EXPECT_EQ(SandboxItems::m_Items.size(), items);
        EXPECT_EQ(Steps(), static_cast<int>(looks));
        EXPECT_TRUE(TakeUnsaved());
    }
}

TEST_F(EditPanels, GroundKeepsAllButItsLookWhenThatChanges) {
    Select(*TerrainIslands::GetRightTerrain());
    // A reason for failure is expected here: the right bank can't be deleted.
    EXPECT_NE(Driver::GetClickFailureReason("SandboxEditTerrain/Delete"), "");
    const std::string bank = Selected<TerrainIsland>().Object().name;
    Click("CycleVariant");
    // The terrain list has to agree with the selection after the change, while the new name shows
    // that the look did change.
    EXPECT_EQ(&Selected<TerrainIsland>(), TerrainIslands::GetRightTerrain());
    EXPECT_NE(Selected<TerrainIsland>().Object().name, bank);
    EXPECT_EQ(Steps(), 1);

    Select(*TerrainIslands::m_Terrains[1]);
    // Locked before the looks change, so that the loop can tell whether the lock is carried over
    // each time.
    Click("LockPositionToggle");
    const int looks = Theme::GetNumTerrainIslandPrefabs(TerrainIslandType::Middle);
    for (int i = 1; i <= looks; i++) {
        Click("CycleVariant");
        const TerrainIsland& island = Selected<TerrainIsland>();
        // The index wraps round to the start: with 3 looks it runs 1, 2, 0.
        EXPECT_EQ(Theme::GetTerrainPrefabIndex(TerrainIslandType::Middle, island.Object().name), i % looks);
        EXPECT_TRUE(island.m_LockPosition);
        EXPECT_EQ(island.m_HeightAdded, 4.0f);
        EXPECT_EQ(island.m_RightEdgeWaterHeight, 2.0f);
    }
    // One step for the lock and one for each change of look.
    EXPECT_EQ(Steps(), 1 + looks);
    EXPECT_EQ(TerrainIslands::m_Terrains.size(), 3u);
}

TEST_F(EditPanels, TheFieldsFollowGroundAndWaterThatAreDragged) {
    WaterBlock& water = *WaterBlocks::m_WaterBlocks[0];
    water.UpdateHeight(4.1f);  // works although its panel was never shown
    EXPECT_EQ(water.m_Height, 4.0f);
    // The bank beside the water stores the same height and has to be kept equal to it.
    EXPECT_EQ(water.m_LeftTerrain->m_RightEdgeWaterHeight, 4.0f);
    water.UpdateHeight(100.0f);
    EXPECT_EQ(water.m_Height, 8.5f);
    Select(water);
    // Starts from the upper limit set above: 8.5 less the 2.1 dragged gives 6.4, which snaps to
    // 6.50. The whole drag is a single step.
    Drag({1.0f, 4.0f}, {1.0f, 1.9f});
    EXPECT_EQ(Shown("InputFieldHeight"), "6.50 m");
    EXPECT_EQ(Steps(), 1);

    TerrainIsland& bank = *TerrainIslands::GetLeftTerrain();
    Select(bank);
    Drag({-3.0f, 4.0f}, {-3.0f, 5.3f});
    EXPECT_EQ(Shown("InputFieldStretch"), "5.25 m");
    EXPECT_EQ(bank.m_HeightAdded, 5.25f);
    EXPECT_EQ(Steps(), 1);
}

TEST_F(EditPanels, AFrameLightsUpWhatItIsGoingToSelect) {
    // Water is judged by the line of its ruler, other items by their first outline. An item
    // without outlines counts as unlit.
    const auto isLit = [](const SandboxItem& item) {
        const auto* water = item.Object().Get<WaterBlock>();
        const Line* line = water                     ? water->m_Ruler->m_VectorLine.Get()
                           : item.m_Outlines.empty() ? nullptr
                                                     : item.m_Outlines.front().Get();
        return line && line->m_Color == GameUIBase::m_Instance->m_OutlineHoverColor;
    };
    SandboxSelectionSet::CancelSelection();
    ASSERT_EQ(Driver::Click("SandboxSelectionModeButton"), "");
    PointAt({-9.0f, 12.0f});
    Driver::Press();
    PointAt({25.0f, 1.5f});
    Driver::RunFrames(2);
    // Gathered while the button is still down, since releasing it turns the highlight into a
    // selection.
    std::vector<Ref<SandboxItem>> lit;
    for (SandboxItem* item : SandboxItems::m_Items)
        if (isLit(*item)) lit.emplace_back(item);
    Driver::Release();
    Driver::RunFrames(2);
    // Makes sure that the frame caught water, so that the ruler's case is covered and the lists
    // compared below are not both empty.
    EXPECT_TRUE(SandboxSelectionSet::ContainsType<WaterBlock>());
    // Compares the order too: the selection must list its items as SandboxItems does.
    EXPECT_EQ(lit, SandboxSelectionSet::m_Items);
}
