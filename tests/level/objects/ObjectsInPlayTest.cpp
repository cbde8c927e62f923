/*
 * Loads one level from JSON text and takes it through the states of the game. One test goes from
 * building to the sandbox and into a run, and compares how the objects are drawn in each state.
 * The other lets the car cross twice, the second time without the platform, and checks what
 * stopping a run puts back. Both reach the objects through the static lists of their classes, so
 * the level has to be opened first, and the drawn state is read only after some frames have
 * passed.
 */
#include <algorithm>

#include "bridge/joints/BridgeJoint.h"
#include "engine/render/Line.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "level/SandboxItem.h"
#include "level/objects/FlyingObjects.h"
#include "level/objects/Pillars.h"
#include "level/objects/Platforms.h"
#include "level/objects/Rocks.h"
#include "level/objects/SupportPillars.h"
#include "level/ramps/Ramps.h"
#include "level/shapes/CustomShapes.h"
#include "sim/water/WaterBlocks.h"
#include "sim/water/WaterRuler.h"
#include "sim/water/WaterSplash.h"
#include "tests/AllocationCount.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"
#include "ui/sandbox/events/Panel_EventEditor.h"

namespace {

// A level with one object of each kind. The car needs no bridge: it crosses the water on a ramp, a platform
// and a fixed shape.
constexpr const char* Crossing = R"({
  "m_ThemeStubKey": "PineMountains",
  "m_TerrainStretches": [{}, {"m_Pos": [16, 0, 0], "m_Flipped": true}],
  "m_Anchors": [{"m_Pos": [8.6, 12, 0], "m_IsAnchor": true, "m_Guid": "hook"}],
  "m_Vehicles": [{"m_Pos": [-5, 5.1205], "m_PrefabName": "CompactCar", "m_TargetSpeed": 4, "m_Mass": 200,
                  "m_Acceleration": 5, "m_DesiredAcceleration": 5, "m_Guid": "car"}],
  "m_VehicleStopTriggers": [{"m_Pos": [21, 5.1205], "m_Height": 3, "m_PrefabName": "VictoryFlag", "m_StopVehicleGuid": "car"}],
  "m_EventTimelines": [{"m_Stages": [{"m_Units": [{"m_Guid": "car"}]}]}],
  "m_Ramps": [{"m_Pos": [0, 5], "m_ControlPoints": [[0, 0], [2, 0], [3.5, 0.5], [5, 0.5]], "m_SplineType": 1, "m_Height": 5}],
  "m_Platforms": [{"m_Pos": [8.5, 5.5], "m_Width": 7, "m_Height": 5.5}],
  "m_CustomShapes": [
    {"m_Pos": [14, 5, 0], "m_PointsLocalSpace": [[-2, 0.6], [2, 0.1], [2, -1], [-2, -1]], "m_StaticPins": [[13, 5, 0], [15, 5, 0]]},
    {"m_Pos": [8, 12, 0], "m_PointsLocalSpace": [[-2, 1], [2, 1], [0, -1]], "m_StaticPins": [[7, 12.5, 0]], "m_DynamicAnchorGuids": ["hook"],
     "m_CollidesWithRoad": true, "m_Scale": [1, 1, 0.1]}],
  "m_Rocks": [{"m_Pos": [3, 0, 0], "m_PrefabName": "RockBoulder"}],
  "m_SupportPillars": [{"m_Pos": [14, -1, 0], "m_PrefabName": "SupportPillar"}],
  "m_Pillars": [{"m_Pos": [11, 0, 0], "m_Height": 9, "m_PrefabName": "Pillar"}],
  "m_FlyingObjects": [{"m_Pos": [15, 13, 0], "m_PrefabName": "Balloon"}]
})";

// Packs the look of the whole level into one string, so a single comparison covers eight kinds of
// object and a failure shows which kind differs. Only the first object of a kind is looked at.
class ObjectsInPlay : public Game {
  protected:
    // Describes how each kind of object is drawn, by its first letter (see `objects`): a capital if its mesh
    // is visible, then the number of its outlines.
    static std::string Looks() {
        // The order here is the order of the letters in the result. A kind without any object
        // makes at(0) throw, so a level used with this must have them all. Crossing lists no water
        // block, but one has to exist once it is loaded.
        const std::pair<char, const LevelObject*> objects[] = {
            {'r', Rocks::m_Rocks.at(0)},         {'s', SupportPillars::m_SupportPillars.at(0)},
            {'p', Pillars::m_Pillars.at(0)},     {'f', FlyingObjects::m_FlyingObjects.at(0)},
            {'c', CustomShapes::m_Shapes.at(0)}, {'d', Platforms::m_Platforms.at(0)},
            {'j', Ramps::m_Ramps.at(0)},         {'w', WaterBlocks::m_WaterBlocks.at(0)}};
        const auto isOn = [](const auto& part) { return part->IsActiveAndEnabled(); };
        std::string looks;
        for (const auto& [letter, object] : objects) {
            const auto meshes = object->Object().GetAllBelow<engine::MeshRenderer>();
            const auto& lines = object->m_SandboxItem->m_Outlines;
            // One visible mesh is enough for the capital: 'r' - 'a' + 'A' is 'R'.
            looks += std::any_of(meshes.begin(), meshes.end(), isOn) ? static_cast<char>(letter - 'a' + 'A')
                                                                     : letter;
            looks += std::to_string(std::count_if(lines.begin(), lines.end(), isOn));
        }
        return looks;
    }
};

}  // namespace

TEST_F(ObjectsInPlay, TheEditorDrawsThemInChalkAndARunWithoutAnyLine) {
    OpenLevelText(Crossing);
    engine::Driver::RunFrames(2);
    // While building, meshes and outlines are on together. The pillar has no outline yet, and
    // water has none in any state.
    EXPECT_EQ(Looks(), "R1S1P0F1C1D1J1W0");
    const auto lineOf = [](const LevelObject* object) {
        return object->m_SandboxItem->m_Outlines.at(0)->m_Texture;
    };
    EXPECT_EQ(lineOf(Platforms::m_Platforms[0]), GameUI::m_Instance->m_LineDashed);
    // This shape has a single pin and can turn around it, unlike the first one, which two pins
    // hold in place. That is why the second is looked at here.
    EXPECT_EQ(lineOf(CustomShapes::m_Shapes[1]), GameUI::m_Instance->m_LineDashDotted);

    GoTo(GameState::SANDBOX);
    engine::Driver::RunFrames(2);
    // In the sandbox the meshes are off and the chalk lines stand alone. The platform goes from 1
    // line to 4 and the ramp from 1 to 3.
    EXPECT_EQ(Looks(), "r1s1p1f1c1d4j3w0");
    // This reference is used again during the run below, so changing the state must not replace
    // the water block or its ruler.
    const WaterRuler& ruler = *WaterBlocks::m_WaterBlocks[0]->m_Ruler;
    EXPECT_EQ(ruler.m_Text->Text(), "W: 16.00 m\nH: 3.00 m");
    EXPECT_TRUE(ruler.IsActiveAndEnabled());
    EXPECT_TRUE(ruler.m_VectorLine->IsActiveAndEnabled());
    // The text must stay above the panel with the order of events.
    const engine::Rect timelines = GameUI::m_Instance->m_EventEditor->m_RootRectTransform->PixelRect();
    // Ends with 3 metres, the height that the ruler showed before, so the rest of the test has the
    // same water as at the start.
    for (const float height : {1.0f, 3.0f}) {
        WaterBlocks::m_WaterBlocks[0]->SetHeight(height);
        engine::Driver::RunFrames();
        // Pixels count upwards, so this compares the lower edge of the text with the upper edge of
        // the panel.
        EXPECT_GT(ruler.m_Text->GetElement().PixelRect().y, timelines.Max().y) << height;
    }

    // Updating all outlines in each frame must not allocate memory.
    const size_t before = AllocationCount();
    // Frames have already run in this state, so what is counted is a repeated update and not the
    // first one.
    WaterBlocks::UpdateManual();
    for (const auto update : {Rocks::UpdateOutlines, SupportPillars::UpdateOutlines, Pillars::UpdateOutlines,
                              FlyingObjects::UpdateOutlines, CustomShapes::UpdateOutlines,
                              Platforms::UpdateOutlines, Ramps::UpdateOutlines, WaterBlocks::UpdateRulers})
        update();
    EXPECT_EQ(AllocationCount(), before);

    StartRun();
    engine::Driver::RunFrames(2);
    EXPECT_EQ(Looks(), "R0S0P0F0C0D0J0W0");
    EXPECT_FALSE(ruler.IsActiveAndEnabled());
    EXPECT_FALSE(ruler.m_VectorLine->IsActiveAndEnabled());

    // Its scale along z is 0.1. One nut is in front of the shape and one behind it, so the
    // distance from z = 0 is compared without its sign.
    const CustomShape& thin = *CustomShapes::m_Shapes[1];
    // The second shape is only a tenth as thick as others, so its nuts have to be closer.
    for (const engine::SceneObject* nut :
         {thin.m_Pins.at(0)->m_FrontMesh.Get(), thin.m_Pins[0]->m_BackMesh.Get()})
        EXPECT_LT(std::abs(nut->transform.Position().z), 0.2f) << "the nut should touch the thin shape";
}

TEST_F(ObjectsInPlay, ACarDrivesOverThemAndAllIsPutBack) {
    OpenLevelText(Crossing);
    // The joint is read again after the run was stopped, so stopping has to put back this same
    // object instead of creating a new one.
    const BridgeJoint& hook = *CustomShapes::m_Shapes.at(1)->m_Anchors.at(0)->FindBridgeJoint();
    const engine::Vector3 start = hook.Position();
    // The ramp climbs from y = 5 to 5.5 at x = 5, the platform carries on to x = 12, and the fixed
    // shape leads from 5.6 down to 5.1 at x = 16.
    EXPECT_EQ(TryBridge(), Outcome::Passed);
    // The shape hangs on a pin at x = 7, left of its middle, so it swings during the run and takes
    // the hook along.
    EXPECT_GT(Distance(hook.Position(), start), 0.1f);
    StopRun();
    EXPECT_EQ(hook.Position(), start);

    // Leaves a gap from x = 5 to 12 above the water. The first run is already stopped, so the
    // platform isn't part of anything that is put back.
    Platforms::DestroyAll();
    EXPECT_EQ(TryBridge(), Outcome::Failed);
    // The failed run goes on until StopRun, which leaves time for the car to reach the water.
    ASSERT_TRUE(RunUntil([] { return !WaterSplash::m_Splashes.empty(); }));
    const WaterGrid& ripples = *WaterBlocks::m_WaterBlocks[0]->m_WaterGrid;
    EXPECT_TRUE(RunUntil([&] {
        return std::any_of(ripples.nodes.begin(), ripples.nodes.end(),
                           [](const WaterNode& node) { return node.force > 0.1f; });
    }));
    StopRun();
    EXPECT_TRUE(WaterSplash::m_Splashes.empty());
}
