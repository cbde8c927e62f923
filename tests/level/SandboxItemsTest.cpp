/*
 * Checks how the objects of a level behave as editable items: picking them with the pointer,
 * selecting, outlining, labelling, copying and moving them. The fixture loads one level before
 * each test, and a test then switches the game state, moves the pointer or calls the item code
 * directly. Many effects on screen appear only once frames have run, so those tests run frames
 * before they read widths, places or selections. The tests share static state such as the item
 * list, the selection and the UI instance, so the order of steps within a test matters.
 */
#include "level/SandboxItems.h"

#include <algorithm>
#include <set>

#include "bridge/BridgeMaterials.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/picking/BoxCollider.h"
#include "engine/platform/Screen.h"
#include "engine/render/Line.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "level/Blueprint.h"
#include "level/Sandbox.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemLabel.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "progress/Campaign.h"
#include "progress/CampaignLevel.h"
#include "progress/CampaignWorlds.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/AllocationCount.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "view/Cameras.h"
#include "view/ScreenMessage.h"

using enum SandboxItemType;
using engine::Vector3;

// "Everything" is a test level that contains each kind of object. Points in this file can be read off its
// picture, which `./play level Everything` draws.
class Items : public Game {
  protected:
    // The tests start in the state that OpenLevelWithBridge leaves behind. Those that need the
    // editor switch to SANDBOX themselves, and the outline test relies on starting outside it.
    void SetUp() override {
        Game::SetUp();
        OpenLevelWithBridge("Everything");
    }
    // The type must occur in the open level: the result of the search is dereferenced without a
    // check against the end of the list. Of several items of one type, the one earliest in m_Items
    // is returned.
    static SandboxItem& First(SandboxItemType type) {
        return **std::ranges::find(SandboxItems::m_Items, type, &SandboxItem::m_Type);
    }
    // An empty optional stands for "no item here", so the table of cases can expect a miss in the
    // same way as a kind.
    static std::optional<SandboxItemType> KindAt(Vector2 point) {
        const SandboxItem* item = SandboxItems::GetItemUnderPos(OnScreen(point));
        return item ? std::optional(item->m_Type) : std::nullopt;
    }
};

TEST_F(Items, EveryKindIsFoundUnderThePointer) {
    const std::pair<Vector2, std::optional<SandboxItemType>> cases[] = {
        {{-0.1f, 8.9f}, ANCHOR},  // the ground is behind the anchor
        {{-3.0f, 5.0f}, TERRAIN},
        {{25.0f, 5.0f}, TERRAIN},
        {{-4.0f, 9.7f}, VEHICLE},
        {{10.0f, 9.75f}, CHECKPOINT},
        {{26.0f, 10.0f}, VEHICLE_STOP_TRIGGER},
        {{1.0f, 1.0f}, WATER},
        {{13.5f, 4.0f}, PLATFORM},
        {{16.5f, 3.6f}, RAMP},
        {{20.5f, 0.5f}, ROCK},
        {{19.0f, 1.0f}, SUPPORT_PILLAR},
        {{24.0f, 11.5f}, PILLAR},
        {{4.0f, 14.0f}, FLYING_OBJECT},
        {{17.0f, 13.25f}, CUSTOM_SHAPE},  // a custom shape that carries an anchor at its side
        {{10.0f, 14.0f}, std::nullopt}};
    for (const GameState state : {GameState::BUILD, GameState::SANDBOX}) {
        GoTo(state);
        for (const auto& [point, kind] : cases) EXPECT_EQ(KindAt(point), kind) << point.x << " " << point.y;
    }

    PointAt({-3.0f, 8.0f});
    EXPECT_EQ(SandboxItems::m_Hover, TerrainIslands::GetLeftTerrain()->m_SandboxItem.Get());
    PointAt({25.0f, 8.0f});  // the right bank is locked in this level
    EXPECT_FALSE(SandboxItems::m_Hover);
    EXPECT_EQ(SandboxItems::SortBySandboxItemType(First(VEHICLE_RESTART_PHASE), First(HYDRAULICS_PHASE)), 1);
}

TEST_F(Items, ClicksAndRectanglesSelect) {
    GoTo(GameState::SANDBOX);
    SandboxItem* rock = SandboxItems::TrySelectItem(OnScreen({20.5f, 0.5f}));
    SandboxItem* bank = SandboxItems::TrySelectItem(OnScreen({-3.0f, 5.0f}));
    // The second plain click replaced the first selection, so only the bank is selected here. In
    // toggle mode the click on the rock then adds it and the click on the bank removes it, which
    // leaves the rock alone.
    EXPECT_EQ(SandboxSelectionSet::GetSelectedItem(), bank);
    GameUI::SetPointerMode(PointerMode::SELECT_TOGGLE);
    SandboxItems::TrySelectItem(OnScreen({20.5f, 0.5f}));
    SandboxItems::TrySelectItem(OnScreen({-3.0f, 5.0f}));
    EXPECT_EQ(SandboxSelectionSet::GetSelectedItem(), rock);
    EXPECT_EQ(SandboxItems::FindByGuid(rock->m_UndoGuid), rock);

    // The left bank ends at x = 0, so the second rectangle lies beside it.
    EXPECT_TRUE(bank->OverlapsRect({-1.0f, 8.0f, 3.0f, 3.0f}));
    // The first rectangle spans x from -1 to 2 and so crosses the bank's edge; this one starts at
    // x = 1.
    EXPECT_FALSE(bank->OverlapsRect({1.0f, 8.0f, 3.0f, 3.0f}));
    // The rock is the only selected item by now, so an empty selection afterwards shows that
    // deleting an item also drops it from the selection. The pointer must not be used after this
    // call.
    SandboxItems::DeleteItem(rock->Object());
    engine::Driver::RunFrames();
    EXPECT_TRUE(SandboxSelectionSet::IsEmpty());
}

TEST_F(Items, OutlinesAreBoldInTheEditorFineWhileBuildingAndGoneInARun) {
    // Widths are in pixels on a screen of 720 lines, and twice as large on one of 1440.
    GameUI::m_Instance->m_ChalkOutlineWidth = 4.0f;
    SandboxItem& rock = First(ROCK);
    // The outline is thrown away so that the frames below build it again with the width and camera
    // size set here. The reference to the line is taken only after that, and the same line has to
    // live on through the later changes of state.
    rock.DestroyOutline();
    Cameras::SetOrthographicSize(10.0f);
    engine::Driver::RunFrames(2);
    const engine::Line& line = *rock.m_Outlines.at(0);
    EXPECT_EQ(line.m_Width, 1.0f);
    // The weld distance counts in line widths, so it is multiplied by the width to get a length:
    // 1.6 widths of 1 here, and 2 widths of 4 in the editor below.
    EXPECT_FLOAT_EQ(line.m_WeldDistance * line.m_Width, 1.6f);
    EXPECT_EQ(line.m_Points[0].z, -3.0f);

    GoTo(GameState::SANDBOX);
    SandboxSelectionSet::SelectItem(&rock);
    engine::Driver::RunFrames(2);
    EXPECT_FLOAT_EQ(line.m_Width, 4.0f);
    EXPECT_FLOAT_EQ(line.m_WeldDistance * line.m_Width, 8.0f);
    EXPECT_EQ(line.m_Points[0].z, -1.0f);
    EXPECT_EQ(line.m_Color, GameUI::m_Instance->m_OutlineSelectedColor);
    // Twice the lines of the 720 assumed so far, so the width of 4 has to become 8.
    engine::Screen::SetSize(2560, 1440);
    engine::Driver::RunFrames(2);
    EXPECT_FLOAT_EQ(line.m_Width, 8.0f);

    StartRun();
    for (const SandboxItem* item : SandboxItems::m_Items) {
        EXPECT_FALSE(item->m_Label && item->m_Label->IsActiveAndEnabled());
        for (const engine::Line* outline : item->m_Outlines) EXPECT_FALSE(outline->IsActiveAndEnabled());
    }
}

TEST_F(Items, AFrameOfTheEditorAllocatesNothingWhateverThePointerIsOn) {
    GoTo(GameState::SANDBOX);
    for (const SandboxItem* item : SandboxItems::m_Items) {
        PointAt(item->GetTransform().Position().XY() + Vector2(0.0f, 0.4f));
        // This frame lets the editor react to the new pointer position first. The count then
        // covers only the three updates called by hand, with the pointer at rest.
        engine::Driver::RunFrames(1);
        const size_t allocations = AllocationCount();
        Sandbox::UpdateManual();
        Sandbox::LateUpdateManual();
        Blueprint::ManualUpdate();
        EXPECT_EQ(AllocationCount(), allocations) << item->Object().name;
    }
}

// Two labels at one place are stacked, with a small gap between them.
TEST_F(Items, LabelsStackUp) {
    SandboxItem& car = First(VEHICLE);
    // 4000 km away, a float is too coarse for the small steps in which labels move; the loop still has to end
    for (const float height : {9.0f, 4e6f}) {
        // At 4e6 neighbouring floats lie 0.25 apart, so adding a step below half of that changes
        // nothing. A loop that waits for the labels to part by such steps would never finish.
        SandboxItem& twin = *car.TryDuplicate();
        for (SandboxItem* item : {&car, &twin}) item->GetTransform().SetPosition({-10.0f, height});
        SandboxItems::ResolveOverlappingFloatingText();
        const engine::Box low = car.m_Label->m_Collider->WorldBounds(),
                          high = twin.m_Label->m_Collider->WorldBounds();
        // The far pass only has to return from the call above; its positions are too coarse to
        // compare.
        if (height > 100.0f) continue;
        EXPECT_FLOAT_EQ(low.center.y, car.m_Colliders[0]->WorldBounds().Max().y + 0.5f);
        // With this tolerance the gap may be anything from about zero to 0.05, so the labels touch
        // at most by rounding.
        EXPECT_NEAR(high.Min().y - low.Max().y, 0.025f, 0.026f);
    }
}

// The first two labels leave half a label's height between them. The third one has to go above both.
TEST_F(Items, ALabelSkipsAGapThatIsTooNarrowForIt) {
    SandboxItem& car = First(VEHICLE);
    std::vector<engine::Box> labels;
    // Centres 1.5 label heights apart leave 0.5 of a height free between the two labels.
    const float rise = 1.5f * car.m_Label->m_Collider->WorldBounds().Size().y;
    // The upper label comes first, then the one below it. The third starts on top of the second,
    // and moving up just past that would put it into the half-height gap, where it would hit the
    // first.
    for (const float height : {20.0f + rise, 20.0f, 20.0f}) {
        SandboxItem& twin = *car.TryDuplicate();
        twin.GetTransform().SetPosition({-10.0f, height});
        SandboxItems::ResolveOverlappingFloatingText();
        // The bounds are stored by value, so each entry keeps the place the label had right after
        // its own round.
        labels.push_back(twin.m_Label->m_Collider->WorldBounds());
    }
    EXPECT_NEAR(labels[0].center.y - labels[1].center.y, rise, 0.001f);
    EXPECT_NEAR(labels[2].Min().y - labels[0].Max().y, 0.025f, 0.026f);
}

TEST_F(Items, LabelsCoverNoJointOfTheBridge) {
    for (const char* level : {"3-07", "4-06", "5-06"}) {
        OpenLevelWithBridge(level);
        engine::Driver::RunFrames(20);
        for (const SandboxItem* item : SandboxItems::m_Items) {
            if (!item->m_Label || !item->m_Label->IsActiveAndEnabled()) continue;
            // The plate is measured in screen pixels, so the joints are projected to the screen
            // before the two are compared.
            const engine::Rect plate = item->m_Label->m_Background->GetElement().PixelRect();
            for (const BridgeJoint* joint : BridgeJoints::m_Joints)
                EXPECT_FALSE(plate.Contains(OnScreen(joint->Position().XY())))
                    << level << " " << item->Object().name;
        }
    }
}

TEST_F(Items, LabelsMakeWayForTheTopBarAndTheLevelsName) {
    engine::Screen::SetSize(2400, 1080);
    for (const char* level : {"1-01", "1-07", "3-02", "3-C1"}) {
        OpenLevelWithBridge(level);
        // The message is put up after the level opens and before the frames run, so that the
        // labels have it to avoid while they settle.
        GameUI::ShowMessage(ScreenMessageLocation::TOP_LEFT, "1-01 Morning Mail", 5.0f);
        engine::Driver::RunFrames(20);
        const Panel_TopBar& bar = *GameUI::m_Instance->m_TopBar;
        for (const SandboxItem* item : SandboxItems::m_Items) {
            if (!item->m_Label || !item->m_Label->IsActiveAndEnabled()) continue;
            const engine::Rect plate = item->m_Label->m_Background->GetElement().PixelRect();
            for (const engine::SceneObject* cover : {&bar.Object(), &bar.m_MessageTopLeft->Object()})
                EXPECT_FALSE(plate.Overlaps(cover->Get<engine::Element>()->PixelRect()))
                    << level << " " << item->Object().name;
        }
    }
}

// The level's name covers the place above some of these labels, and fades after five seconds.
TEST_F(Items, LabelsStandInTheirPlacesFromTheFirstPicture) {
    engine::Screen::SetSize(2400, 1080);
    // Hidden labels are included, and the corners follow the order of m_Items. Comparing two
    // results therefore also fails if a label is added, removed or reordered, and it allows no
    // drift at all.
    const auto places = [] {
        std::vector<Vector2> all;
        for (const SandboxItem* item : SandboxItems::m_Items)
            if (item->m_Label) all.push_back(item->m_Label->m_Background->GetElement().PixelRect().Min());
        return all;
    };
    for (const int level : {0, 6}) {
        GoTo(GameState::MAIN_MENU);
        ASSERT_TRUE(Campaign::LoadLevel(&CampaignWorlds::Instance().m_Worlds[0].m_Levels[level]));
        GameStateManager::SwitchToState(GameState::BUILD);
        engine::Driver::RunFrames();
        const std::vector<Vector2> first = places();
        // The times add up: the places are compared after 0.5 s, while the name still shows, and
        // after 6.5 s, when it has gone.
        for (const double seconds : {0.5, 6.0}) {
            engine::Driver::RunSeconds(seconds);
            EXPECT_EQ(places(), first) << level << " after " << seconds;
        }
    }
}

// The kinds in `single` can't be copied, nor can the outer banks ("bookends").
TEST_F(Items, CopiesStandTwoMetersToTheRight) {
    GoTo(GameState::SANDBOX);
    const std::set<SandboxItemType> single{VEHICLE_STOP_TRIGGER,  WATER,         CHECKPOINT, HYDRAULICS_PHASE,
                                           VEHICLE_RESTART_PHASE, SUPPORT_PILLAR};
    // The loop runs over a copy of the list, because TryDuplicate adds items to m_Items, which
    // could invalidate the iterators and would make the loop visit the copies too.
    for (SandboxItem* item : std::vector(SandboxItems::m_Items)) {
        SCOPED_TRACE(item->Object().name);
        const auto* terrain = item->Object().Get<TerrainIsland>();
        const SandboxItem* copy = item->TryDuplicate();
        // This checks both directions: a kind that can't be copied must give null, and everything
        // else must give a copy. Items without a TerrainIsland have a null terrain, which the test
        // for bookends allows for.
        ASSERT_EQ(!copy, single.contains(item->m_Type) || (terrain && terrain->IsBookend()));
        if (!copy) continue;
        EXPECT_EQ(copy->m_Type, item->m_Type);
        // Items are looked up by this id, so a copy that shared it could not be told from its
        // source.
        EXPECT_NE(copy->m_UndoGuid, item->m_UndoGuid);
        EXPECT_EQ(copy->GetTransform().Position().XY(),
                  item->GetTransform().Position().XY() + Vector2(2.0f, 0.0f));
    }
}

TEST_F(Items, MovesKeepToTheGridAndAnAnchorTakesOverAJoint) {
    GoTo(GameState::SANDBOX);
    SandboxItem& anchor = *BridgeJoints::FindByGuid("left")->m_SandboxItem;
    GameUI::m_Grid->SetActive(true);
    // Both values go to the nearest quarter: 1.1 is 4.4 quarters and becomes 4, while 2.2 is 8.8
    // quarters and becomes 9.
    EXPECT_EQ(anchor.SnapPosToGrid({1.1f, 2.2f}), Vector3(1.0f, 2.25f));
    // A vehicle's position is where its wheels touch, so it snaps a little above the grid, by the thickness
    // of a road.
    EXPECT_EQ(First(VEHICLE).SnapPosToGrid({1.1f, 2.2f}).y,
              2.25f + BridgeMaterials::GetRoadCollisionOffset());
    GameUI::m_Grid->SetActive(false);
    EXPECT_EQ(First(VEHICLE).RoundToNearestGridSquare(2.2f), 2.2f);
    // Positions close to another anchor, such as the one at (8, 9), are invalid.
    EXPECT_TRUE(anchor.TargetPosIsValid({0.1f, 9.0f}));
    EXPECT_FALSE(anchor.TargetPosIsValid({8.25f, 9.0f}));

    BridgeJoint& joint = *BridgeJoints::FindByGuid("aroad2");
    anchor.GetTransform().SetPosition(joint.Position());
    // Setting the position only puts the anchor on top of the joint; this call completes the move.
    // The joint becomes an anchor with an item of its own at the end of the list, and the moved
    // anchor is switched off, so it must not stay selected.
    anchor.FinalizeMovement();
    EXPECT_TRUE(joint.m_IsAnchor);
    EXPECT_FALSE(anchor.Object().IsActive());
    EXPECT_EQ(SandboxItems::m_Items.back(), joint.m_SandboxItem);
    EXPECT_TRUE(SandboxSelectionSet::m_CancelSelectionAfterFinalizeMovement);
}
