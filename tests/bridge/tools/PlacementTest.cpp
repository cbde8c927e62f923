#include <algorithm>

#include "bridge/BridgeMaterials.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/render/Camera.h"
#include "engine/render/Line.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "progress/Profile.h"
#include "tests/bridge/tools/EmptyLevel.h"
#include "ui/GameUI.h"
#include "ui/menus/ActivePanels.h"
#include "view/Cameras.h"

using namespace engine::Driver;
using DrawTool = BridgeJointPlacement;

namespace {

class Placement : public EmptyLevel {
  protected:
    // The dots form a circle around the joint where the edge starts, as far as the material reaches.
    static long NumReachDots() {
        return std::ranges::count_if(DrawTool::m_SelectionCircleDots, &engine::SceneObject::IsActiveInTree);
    }
    // Expects that the preview is red and names the reason. After the release nothing is built, and the
    // reason stays until the next press.
    static void ExpectFailure(const char* words) {
        RunFrames();
        EXPECT_EQ(DrawTool::m_PlacementLine->m_Color, GameUI::PlacementLineErrorColor()) << words;
        EXPECT_TRUE(DrawTool::GetPlacementTooltipText().ends_with(
            "\n" + GameUI::MarkupForColor(words, GameUI::BudgetTextRed())))
            << DrawTool::GetPlacementTooltipText();
        const int before = NumEdges();
        Release();
        EXPECT_EQ(NumEdges(), before);
        RunSeconds(3.0);
        const std::string red = GameUI::MarkupForColor(words, GameUI::BudgetTextRed());
        EXPECT_TRUE(Shows(red)) << words;
        Press();
        EXPECT_FALSE(Shows(red)) << words;
        Release();
        RunFrames(6, 0.1);
    }
};

TEST_F(Placement, ThePreviewShowsWhatTheReleaseDoes) {
    Hold({0.0f, 0.0f}, {-1.0f, -1.0f});
    // The text has the price, length and angle of the new edge. If the pointer is too far away, its distance
    // follows in brackets.
    const struct {
        Vector2 pointer;
        const char* text;
    } cases[] = {{{-1.0f, -1.0f}, "$141  1.41m  -45º"},
                 {{0.0f, -1.5f}, "$150  1.50m  -90º"},
                 {{-1.0f, 0.0f}, "$100  1.00m  0º"},
                 {{3.25f, 0.0f}, "$200  2.00m  0º  [3.25]\nToo far: 2 m at most"}};
    for (const auto& [pointer, text] : cases) {
        PointAt(pointer);
        EXPECT_TRUE(Shows(text)) << DrawTool::GetPlacementTooltipText();
    }
    EXPECT_EQ(NumReachDots(), 42);  // 0.3 m apart, on a circle with a radius of 2 m
    EXPECT_EQ(DrawTool::m_PlacementLine->m_Color, GameUI::PlacementLineColor());
    EXPECT_EQ(NumJoints(), 0);

    Release();
    EXPECT_TRUE(EdgeAt({0.0f, 0.0f}, {2.0f, 0.0f}));
    EXPECT_NEAR(Budget::m_BridgeCost, 200.0f, 0.01f);
    EXPECT_EQ(BridgeUndo::m_Stack.size(), 1u);
    EXPECT_EQ(LastStep(), (Actions{CREATE_JOINT, CREATE_EDGE}));
    EXPECT_EQ(TakeSounds(), Names{"ui_build_wood_place"});
    EXPECT_FALSE(DrawTool::m_SelectedJoint);
    EXPECT_FALSE(DrawTool::m_PlacementLine->IsActiveAndEnabled());
    EXPECT_EQ(NumReachDots(), 0);
}

// The player wants to reach the road at (3, 0), but wood ends after 2 metres. The rest of the way is shown in
// red, unless an automatic edge will be built there.
TEST_F(Placement, WhatIsMissingToAJointOutOfReachIsRed) {
    Edge({3.0f, 0.0f}, {4.0f, 0.0f}, ROAD);
    Hold({0.0f, 0.0f}, {3.0f, 0.0f});
    const engine::Line& missing = *DrawTool::m_TriangulateLines.at(0);
    EXPECT_EQ(missing.m_Color, GameUI::PlacementLineErrorColor());
    EXPECT_EQ(missing.m_Points.at(0).XY(), Vector2(2.0f, 0.0f));
    EXPECT_EQ(missing.m_Points.at(1).XY(), Vector2(3.0f, 0.0f));
    PointAt({2.0f, 0.0f});
    EXPECT_FALSE(missing.IsActiveAndEnabled());

    Profile::m_AutoTriangulateEnabled = true;
    PointAt({3.0f, 0.0f});
    for (const engine::Line* line : DrawTool::m_TriangulateLines)
        EXPECT_TRUE(!line->IsActiveAndEnabled() || line->m_Color == GameUI::PlacementLineColor());
    Release();
    EXPECT_TRUE(EdgeAt({2.0f, 0.0f}, {3.0f, 0.0f}));
}

TEST_F(Placement, APieceThatFitsIsNotTooFarWhenThePointerIsJustPastItsJoint) {
    Edge({2.0f, 0.0f}, {4.0f, 0.0f}, ROAD);
    Hold({0.0f, 0.0f}, {2.1f, 0.0f});
    EXPECT_TRUE(DrawTool::GetPlacementTooltipText().ends_with("]")) << DrawTool::GetPlacementTooltipText();
    Release();
    EXPECT_TRUE(EdgeAt({0.0f, 0.0f}, {2.0f, 0.0f}));
}

// On a slow computer the release and the key arrive in the same frame.
TEST_F(Placement, AKeyStruckRightAfterAStrokeIsForTheNext) {
    const struct {
        engine::KeyCode key;
        int edges, steps;  // numbers of edges and undo steps afterwards
    } cases[] = {
        {engine::DigitKey(1), 1, 1}, {engine::KeyCode::Escape, 1, 1}, {engine::LetterKey('Z'), 0, 0}};
    for (const auto& [key, edges, steps] : cases) {
        OpenAnew();
        Hold({0.0f, 0.0f}, {1.0f, 1.0f});
        engine::Input::ReportKey(engine::KeyCode::Mouse0, false);
        PressKey(key);
        RunFrames(2);
        EXPECT_EQ(NumEdges(), edges) << engine::Input::NameOf(key);
        EXPECT_EQ(BridgeUndo::m_Stack.size(), steps) << engine::Input::NameOf(key);
        const BridgeEdge* edge = EdgeAt({0.0f, 0.0f}, {1.0f, 1.0f});
        EXPECT_TRUE(!edge || edge->m_Material->m_MaterialType == WOOD) << engine::Input::NameOf(key);
    }
}

TEST_F(Placement, AnyReachHasItsCircleAndItsEndOnTheGrid) {
    ShowGrid();
    // A reach of 20 metres would need more dots than there are.
    BridgeMaterials::m_WoodMaterial->m_MaxLength = 20.0f;
    Hold({0.0f, 0.0f}, {3.0f, 3.0f});
    EXPECT_EQ(NumReachDots(), DrawTool::MAX_SELECTION_CIRCLE_DOTS);

    BridgeMaterials::m_WoodMaterial->m_MaxLength = 2.0f;
    // on the grid of 0.25 m; (1.5, 1.5) is more than 2 m away
    EXPECT_EQ(DrawTool::CalculateConstrainedEndPoint({}), engine::Vector3(1.25f, 1.25f));
    // No point of a grid of 1 m is within 0.3 m of the start. So the end isn't on the grid, but 0.3 m from
    // the start towards the pointer.
    BridgeMaterials::m_WoodMaterial->m_MaxLength = 0.3f;
    GameUI::m_Instance->m_GridSpacing = 1.0f;
    EXPECT_NEAR(DrawTool::CalculateConstrainedEndPoint({0.45f, 0.45f}).x, 0.662f, 1e-3f);
}

// The player drags past a joint at 1.75 metres. To know that wood reaches 2 doesn't help him.
TEST_F(Placement, ARefusalIsTheOnlyReasonGiven) {
    Edge({-1.75f, 0.0f}, {-1.75f, 1.0f});
    Hold({0.0f, 0.0f}, {-2.5f, 0.0f});
    EXPECT_EQ(DrawTool::GetPlacementTooltipText().find("Too far"), std::string::npos);
    ExpectFailure("Too close to another joint");
}

// The joint is at 2.02 metres and wood reaches 2. An edge of 2 metres would end too close to the joint. At
// 2.4 metres there is room for it.
TEST_F(Placement, AJointJustOutOfReachIsNothingInTheWay) {
    Edge({2.02f, 0.0f}, {2.02f, 1.0f});
    Hold({0.0f, 0.0f}, {2.02f, 0.0f});
    ExpectFailure("Wood: 2 m at most");
    Edge({-2.4f, 0.0f}, {-2.4f, 1.0f});
    Drag({0.0f, 0.0f}, {-2.4f, 0.0f});
    EXPECT_TRUE(EdgeAt({0.0f, 0.0f}, {-2.0f, 0.0f}));
    EXPECT_TRUE(Shows("Wood: 2 m at most"))
        << "the player should be told of the gap, which is easily overlooked, but not in red";
}

// The road is drawn towards the far anchor, behind a pillar. Only the 2 metres that are built count, and they
// don't touch the pillar.
TEST_F(Placement, APieceTowardsAFarJointEndsWhereItsReachDoes) {
    OpenLevelText(R"({"m_ThemeStubKey": "PineMountains",
        "m_Anchors": [{"m_Pos": [0, 5, 0], "m_IsAnchor": true, "m_Guid": "near"},
                      {"m_Pos": [7, 5, 0], "m_IsAnchor": true, "m_Guid": "far"}],
        "m_SupportPillars": [{"m_Pos": [4, 0, 0], "m_Scale": [1, 1, 1], "m_PrefabName": "SupportPillar"}],
        "m_TerrainStretches": [{"m_Pos": [-20, 0, 0]}, {"m_Pos": [20, 0, 0], "m_Flipped": true}]})");
    LookAt({4.0f, 5.0f}, 6.0f);
    Draw({0.0f, 5.0f}, {7.0f, 5.0f}, ROAD);
    EXPECT_TRUE(EdgeAt({0.0f, 5.0f}, {2.0f, 5.0f}));
}

// The pointer is on the toolbar at the top of the screen.
TEST_F(Placement, OverABarNothingIsPromised) {
    Hold({0.0f, 0.0f}, {1.0f, 1.0f});
    MoveTo({640.0f, 700.0f});
    RunFrames();
    EXPECT_EQ(DrawTool::GetPlacementTooltipText(), "$0  0.00m  0º");
    Release();
    EXPECT_EQ(NumEdges(), 0);
}

TEST_F(Placement, AJointBesideTheGridIsMetWhereItStands) {
    ShowGrid();
    Edge({1.37f, 0.13f}, {3.0f, 0.0f});
    Hold({0.0f, 0.0f}, {1.37f, 0.13f});
    EXPECT_NEAR(DrawTool::m_PlacementDot->transform.Position().x, 1.37f, 1e-4f);
    Release();
    EXPECT_TRUE(EdgeAt({0.0f, 0.0f}, {1.37f, 0.13f}));
}

TEST_F(Placement, RefusesWhatTheLevelOrTheBudgetForbids) {
    Edge({-18.5f, 2.0f}, {-17.0f, 2.0f});
    LookAt({-18.0f, 2.0f}, 6.0f);
    Hold({-18.5f, 2.0f}, {-20.4f, 2.0f});  // (-20.4, 2) is in the left bank
    ExpectFailure("The ground is in the way here");
    EXPECT_TRUE(WasSoundPlayed("ui_build_notHere"));

    Budget::m_WoodBudget = 1;
    Hold({-17.0f, 2.0f}, {-16.0f, 2.0f});
    ExpectFailure("Wood: all used up");
    EXPECT_TRUE(WasSoundPlayed("ui_overBudget"));
    Hold({-17.0f, 2.0f}, {-18.5f, 2.0f});
    ExpectFailure("This piece is already there");  // so it doesn't matter that no other is left
    Budget::m_WoodBudget = 2;
    Budget::m_CashBudget = 100;  // up to $200 can be spent, and $150 are
    Hold({-17.0f, 2.0f}, {-16.0f, 2.0f});
    ExpectFailure("Nobody pays more than twice the budget");
    EXPECT_TRUE(BridgeUndo::m_Stack.empty());
    Budget::m_CashBudget = 125;
    Draw({-17.0f, 2.0f}, {-16.0f, 2.0f});
    EXPECT_EQ(NumEdges(), 2);

    // The world ends at a height of -50.
    Budget::m_WoodBudget = Budget::m_CashBudget = 10000;
    Edge({3.0f, -49.0f}, {4.0f, -49.0f}, ROPE);
    LookAt({3.0f, -48.0f}, 6.0f);
    Hold({3.0f, -49.0f}, {3.0f, -50.5f});
    ExpectFailure("The world ends here");
}

TEST_F(Placement, TheReasonOfARefusalGoesWhenAWindowOpens) {
    Budget::m_CashBudget = 50;
    const std::string red =
        GameUI::MarkupForColor(Localize::Get("UI_TOO_EXPENSIVE"), GameUI::BudgetTextRed());
    for (const engine::KeyCode key : {engine::KeyCode::F1, engine::KeyCode::Escape}) {
        Hold({0.0f, 0.0f}, {2.0f, 0.0f});
        Release();
        EXPECT_TRUE(Shows(red));
        PressKey(key);
        RunFrames();
        EXPECT_FALSE(ActivePanels::None());
        EXPECT_FALSE(Shows(red));
        PressKey(engine::KeyCode::Escape);
        RunSeconds(0.5);
    }
}

// The van stands below the joints at a height of 7.9. Wood passes in front of it.
TEST_F(Placement, OnlyRoadsKeepOutOfVehicles) {
    OpenLevel("FirstBridge");
    Edge({-6.0f, 7.9f}, {-4.0f, 7.9f});
    LookAt({-4.0f, 6.0f}, 6.0f);
    Bridge::m_BuildMaterialType = ROAD;
    Hold({-6.0f, 7.9f}, {-7.5f, 7.9f});
    EXPECT_FALSE(DrawTool::DesiredEdgeLocationInvalid());
    PointAt({-5.5f, 6.0f});
    EXPECT_TRUE(DrawTool::DesiredEdgeLocationInvalid());
    Release();
    EXPECT_EQ(NumEdges(), 1);
    Draw({-6.0f, 7.9f}, {-5.5f, 6.0f}, WOOD);
    EXPECT_EQ(NumEdges(), 2);
}

TEST_F(Placement, APieceIsToldWhatItMeets) {
    constexpr const char* Shape = R"("m_CustomShapes": [{"m_Pos": [0, 5, 0], "m_Scale": [1, 1, 1],
             "m_CollidesWithRoad": true, "m_CollidesWithNodes": true, "m_PointsLocalSpace": [[-1.5, -1], [1.5, -1], [1.5, 1], [-1.5, 1]]}])";
    const struct {
        GameMode mode;
        const char* objects;
        BridgeMaterialType material;
        float length;
        const char* words;
    } cases[] = {
        {GameMode::SANDBOX,
         R"("m_SupportPillars": [{"m_Pos": [0, 0, 0], "m_Scale": [1, 1, 1], "m_PrefabName": "SupportPillar"}])",
         ROAD, 2.0f, "No road can touch a support pillar"},
        {GameMode::WORKSHOP, Shape, ROAD, 2.0f, "This shape collides with roads"},
        {GameMode::WORKSHOP, Shape, WOOD, 1.0f, "Something is in the way here"},
        {GameMode::SANDBOX, Shape, ROAD, 2.0f,
         "This shape keeps roads out\nSelect it in the editor and switch off “Collides with roads”"},
        {GameMode::SANDBOX, Shape, WOOD, 1.0f,
         "This shape keeps joints out\nSelect it in the editor and switch off “Collides with joints”"}};
    for (const auto& [mode, objects, material, length, words] : cases) {
        OpenLevelText(std::string(R"({"m_ThemeStubKey": "PineMountains", )") + objects +
                      R"(, "m_Anchors": [{"m_Pos": [0, 5, 0], "m_IsAnchor": true, "m_Guid": "middle"}],
            "m_TerrainStretches": [{"m_Pos": [-20, 0, 0]}, {"m_Pos": [20, 0, 0], "m_Flipped": true}]})");
        GameManager::SetGameMode(mode);
        LookAt({0.0f, 5.0f}, 6.0f);
        Bridge::m_BuildMaterialType = material;
        Hold({0.0f, 5.0f}, {length, 5.0f});
        ExpectFailure(words);
        Draw({0.0f, 5.0f}, {2.0f, 5.0f}, WOOD);
        EXPECT_EQ(NumEdges(), 1) << words;
    }
}

// Both strokes end where no joint is: one in the bank, where nothing can be built, and the other beyond the
// reach of its piece. So a press at the same place belongs to the view.
TEST_F(Placement, WhoPressesWhereAStrokeEndedWithoutAJointMovesTheView) {
    Edge({-18.5f, 2.0f}, {-17.0f, 2.0f});
    for (const auto& [start, end] :
         {std::pair(Vector2(-18.5f, 2.0f), Vector2(-20.4f, 2.0f)), {{-17.0f, 2.0f}, {-13.0f, 2.0f}}}) {
        LookAt({-17.0f, 2.0f}, 6.0f);
        const float view = Cameras::MainTransform().Position().x;
        Drag(start, end);
        const int edges = NumEdges();
        Drag(end, end + Vector2(1.0f, 1.0f));
        EXPECT_EQ(NumEdges(), edges);
        EXPECT_NE(Cameras::MainTransform().Position().x, view);
    }
    EXPECT_TRUE(EdgeAt({-17.0f, 2.0f}, {-15.0f, 2.0f}));
}

// The limit is 32 edges at one joint.
TEST_F(Placement, AFullJointTakesNoMore) {
    for (int i = 0; i < 32; i++) Edge({0.0f, 0.0f}, {static_cast<float>(i) - 16.0f, 9.0f}, ROPE);
    const std::string warning = GameUI::MarkupForRed(Localize::Get("UI_MAX_EDGE_CONNECTIONS", "32"));
    Hold({0.0f, 0.0f}, {1.0f, -1.0f});
    EXPECT_FALSE(DrawTool::ProcessClickInternal(OnScreen({1.0f, -1.0f}), true));
    EXPECT_FALSE(Shows(warning));
    Release();
    EXPECT_EQ(NumEdges(), 32);
    EXPECT_TRUE(Shows(warning));
}

TEST_F(Placement, ANewEdgeTakesThePlaceAndTheSplitPartsOfTheOld) {
    BridgeEdge& old = Edge({2.0f, 0.0f}, {0.0f, 0.0f}, ROAD);
    JointAt({2.0f, 0.0f})->Split();
    old.m_JointAPart = SplitJointPart::C;
    Budget::m_RoadBudget = 1;  // no road is left, but the old one is given back
    Bridge::m_BuildMaterialType = REINFORCED_ROAD;

    Hold({0.0f, 0.0f}, {2.0f, 0.0f});
    EXPECT_TRUE(DrawTool::ProcessClickInternal(OnScreen({2.0f, 0.0f}), true));
    EXPECT_EQ(Budget::m_RoadLeft, 0);
    EXPECT_TRUE(old.IsActive());
    EXPECT_TRUE(Shows("$640  2.00m  0º\nless " + GameUI::MarkupForYellow("$400") + " for the old piece"));
    Release();
    const BridgeEdge* edge = EdgeAt({0.0f, 0.0f}, {2.0f, 0.0f});
    EXPECT_EQ(edge->GetMaterialType(), REINFORCED_ROAD);
    EXPECT_EQ(edge->m_JointBPart, SplitJointPart::C);
    EXPECT_EQ(LastStep(), (Actions{DELETE_EDGE, CREATE_EDGE}));
}

// Nothing is built over an equal edge. If the pointer stays away, automatic drawing continues behind that
// edge.
TEST_F(Placement, APieceThatIsThereStaysAndThePenGoesOnAlongIt) {
    Profile::m_AutoDrawEnabled = true;
    const BridgeEdge& old = Edge({0.0f, 0.0f}, {2.0f, 0.0f});
    Hold({0.0f, 0.0f}, {2.0f, 0.0f});
    EXPECT_TRUE(DrawTool::GetPlacementTooltipText().starts_with("$0  2.00m  0º"));
    TakeSounds();
    ExpectFailure("This piece is already there");
    EXPECT_EQ(TakeSounds(), Names());
    EXPECT_TRUE(BridgeUndo::m_Stack.empty());

    Hold({0.0f, 0.0f}, {4.0f, 0.0f});
    RunSeconds(0.5);
    EXPECT_TRUE(Shows("$200  2.00m  0º"));
    Release();
    EXPECT_TRUE(EdgeAt({2.0f, 0.0f}, {4.0f, 0.0f}));
    EXPECT_TRUE(old.IsActive());
    EXPECT_EQ(TakeSounds(), Names{"ui_build_wood_place"});
}

TEST_F(Placement, AJointOnAnEdgeCutsItInTwo) {
    Profile::m_EdgeBisectEnabled = Profile::m_AutoTriangulateEnabled = true;
    Edge({-1.0f, 1.5f}, {1.0f, 1.5f});
    // cutting the edge at the height of 1.5 needs one piece more than drawing to it, three in all
    Budget::m_WoodBudget = 2;
    Hold({0.0f, 0.0f}, {0.0f, 1.4f});
    RunFrames(2);
    EXPECT_FALSE(DrawTool::m_SnapTraceDotEdge);
    EXPECT_TRUE(Shows("$140  1.40m  90º\nWood: joining it here takes one more"));
    Budget::m_WoodBudget = 3;
    RunFrames(2);
    EXPECT_TRUE(DrawTool::m_SnapTraceDot->IsActive());
    EXPECT_TRUE(Shows("$150  1.50m  90º"));
    Release();
    EXPECT_EQ(LastStep(), (Actions{CREATE_JOINT, CREATE_EDGE, CREATE_EDGE, CREATE_EDGE, DELETE_EDGE}));
    EXPECT_TRUE(EdgeAt({-1.0f, 1.5f}, {0.0f, 1.5f}));
    EXPECT_TRUE(EdgeAt({0.0f, 1.5f}, {1.0f, 1.5f}));
}

// Only wood, steel and springs close triangles by themselves.
TEST_F(Placement, TrianglesAreClosedWhileTheMaterialLasts) {
    Profile::m_AutoTriangulateEnabled = true;
    Edge({0.0f, 0.0f}, {1.0f, 0.0f}, ROAD);
    Edge({1.0f, 0.0f}, {2.0f, 0.0f}, ROAD);
    Draw({0.0f, 0.0f}, {1.0f, -1.0f}, ROPE);
    EXPECT_EQ(LastStep(), (Actions{CREATE_JOINT, CREATE_EDGE}));

    Budget::m_WoodBudget = 2;
    Bridge::m_BuildMaterialType = WOOD;
    Hold({0.0f, 0.0f}, {0.75f, 0.75f});
    EXPECT_EQ(DrawTool::m_TriangulateJoints.size(), 1u);
    EXPECT_EQ(DrawTool::m_TriangulateLines[0]->m_Color, GameUI::PlacementLineColor());
    EXPECT_EQ(DrawTool::m_TriangulateLines[1]->m_Color, GameUI::PlacementLineErrorColor());
    EXPECT_TRUE(DrawTool::GetPlacementTooltipText().ends_with(
        " of it for automatic triangles\nWood: 0 left\nA triangle stays open\nWood: all used up"));
    EXPECT_FALSE(DrawTool::m_TriangulateLines.size() > 2)
        << "no triangle should close through the road, to the end of the rope";
    RunFrames();
    EXPECT_EQ(TextOf("WoodMaterialLimit"), "0") << "the counter should include the automatic pieces";
    Release();
    EXPECT_EQ(LastStep(), (Actions{CREATE_JOINT, CREATE_EDGE, CREATE_EDGE}));
    EXPECT_TRUE(EdgeAt({0.75f, 0.75f}, {1.0f, 0.0f}));
}

// The dotted line to the other end of the road shows that wood can't close this triangle. The player's own
// piece fits, so the words speak of the triangle.
TEST_F(Placement, ATriangleThatTheMaterialCantCloseIsShownInRed) {
    Profile::m_AutoTriangulateEnabled = true;
    Edge({0.0f, 0.0f}, {2.0f, 0.0f}, ROAD);
    Hold({0.0f, 0.0f}, {0.5f, 1.0f});
    EXPECT_TRUE(DrawTool::m_Plan.blockedTriangulateJoints.empty());
    EXPECT_TRUE(Shows("$292  2.92m  63º\n<#FFC845>$180  1.80m</color> of it for automatic triangles"));
    PointAt({0.0f, 1.5f});
    ASSERT_EQ(DrawTool::m_Plan.blockedTriangulateJoints.size(), 1u);
    EXPECT_EQ(DrawTool::m_TriangulateLines[0]->m_Color, GameUI::PlacementLineErrorColor());
    EXPECT_TRUE(Shows("$150  1.50m  90º\nA triangle stays open\nWood: 2 m at most"));
    PointAt({-1.0f, 1.0f});  // drawn away from the road, no triangle is expected
    EXPECT_TRUE(DrawTool::m_Plan.blockedTriangulateJoints.empty());
}

// Two presses within half a second are a double press. Without a phase a split joint would be useless.
TEST_F(Placement, ADoublePressSplitsWhereHydraulicsCouldUseIt) {
    const BridgeJoint& joint = *Edge({0.0f, 0.0f}, {2.0f, 0.0f}).m_JointB;
    const auto pressTwice = [](double apart) {
        RunFrames(6, 0.1);
        ClickAt({2.0f, 0.0f});
        // Each click takes two frames of 1/60 s.
        RunFrames(5, (apart - 2.0 / 60.0) / 5.0);
        Press();
        Release();
    };
    pressTwice(0.49);
    EXPECT_TRUE(BridgeUndo::m_Stack.empty());
    AddPhase("phase");
    pressTwice(0.501);
    EXPECT_FALSE(joint.m_IsSplit);
    pressTwice(0.49);
    EXPECT_TRUE(joint.m_IsSplit);
    EXPECT_EQ(LastStep(), Actions{SPLIT_JOINT});
    Key('j');
    EXPECT_FALSE(joint.m_IsSplit);
    EXPECT_EQ(LastStep(), Actions{UNSPLIT_JOINT});

    // A double press splits the joint, but going on to draw takes that back.
    const size_t steps = BridgeUndo::m_Stack.size();
    RunFrames(6, 0.1);
    ClickAt({2.0f, 0.0f});
    Press();
    EXPECT_TRUE(joint.m_IsSplit);
    PointAt({3.0f, 1.0f});
    EXPECT_FALSE(joint.m_IsSplit) << "drawing on should take back the split";
    Release();
    EXPECT_EQ(LastStep(), (Actions{CREATE_JOINT, CREATE_EDGE}));
    EXPECT_EQ(BridgeUndo::m_Stack.size(), steps + 1);
}

TEST_F(Placement, TwoQuickStrokesAreNoDoublePress) {
    AddPhase("phase");
    Budget::m_WoodBudget = 2;  // only the first two strokes find enough wood
    for (const Vector2 end : {Vector2(1.0f, 1.0f), {1.0f, -1.0f}, {-1.0f, 1.0f}, {-1.0f, -1.0f}}) {
        Drag({0.0f, 0.0f}, end);
        EXPECT_FALSE(JointAt({0.0f, 0.0f})->m_IsSplit);
    }
    EXPECT_EQ(NumEdges(), 2);
    GameToolMode::SetMode(GameToolModeType::SELECT);  // here strokes draw a selection rectangle
    for (int stroke = 0; stroke < 2; stroke++) Drag({0.0f, 0.0f}, {1.0f, 1.0f});
    EXPECT_FALSE(JointAt({0.0f, 0.0f})->m_IsSplit);
}

// Joining the road in its middle cuts it in two. With the new piece that makes three.
TEST_F(Placement, BothRoadsShareTheirLimitAlsoWhereOneCutsTheOther) {
    Profile::m_EdgeBisectEnabled = true;
    Edge({-1.0f, 1.5f}, {1.0f, 1.5f}, ROAD);
    Bridge::m_BuildMaterialType = REINFORCED_ROAD;
    Budget::m_RoadBudget = 2;  // three are needed
    Hold({0.0f, 0.0f}, {0.0f, 1.4f});
    RunFrames(2);
    EXPECT_FALSE(DrawTool::m_SnapTraceDot->IsActive());
    Release();
    RunFrames();
    EXPECT_GE(Budget::m_RoadLeft, 0);
}

// While the pointer is held out of reach, an edge is built every third of a second.
TEST_F(Placement, DraggingOutOfReachDrawsOnByItself) {
    Profile::m_AutoDrawEnabled = true;
    Hold({0.0f, 0.0f}, {5.0f, 0.0f});
    RunSeconds(0.25);
    EXPECT_EQ(NumEdges(), 0);
    EXPECT_TRUE(Shows("$200  2.00m  0º  [5.00]")) << "nothing is too far for a pen that goes on by itself";
    RunSeconds(1.0);
    EXPECT_EQ(NumEdges(), 2);  // the last metre is within reach, and is built at the release
    Release();
    EXPECT_TRUE(EdgeAt({4.0f, 0.0f}, {5.0f, 0.0f}));
}

// After one second on a joint, the pen becomes the move tool.
TEST_F(Placement, HoldingAJointPicksItUp) {
    Edge({0.0f, 0.0f}, {1.0f, 0.0f});
    Hold({0.0f, 0.0f}, {0.0f, 0.0f});
    RunSeconds(1.1);
    EXPECT_EQ(GameToolMode::GetMode(), GameToolModeType::BUILD);  // anchors can't be moved
    Release();

    ShowGrid();
    Hold({1.0f, 0.0f}, {1.0f, 0.0f});
    RunSeconds(1.1);
    EXPECT_EQ(GameToolMode::GetMode(), GameToolModeType::MOVE);
    const std::string moves = Localize::Get("UI_HOLD_MOVES_JOINT");
    EXPECT_TRUE(Shows(moves));
    PointAt({3.0f, 0.0f});
    EXPECT_TRUE(Shows(moves + "\nWood: 2 m at most"));
    PointAt({1.0f, 1.0f});
    Release();
    EXPECT_FALSE(Shows(moves));
    EXPECT_EQ(GameToolMode::GetMode(), GameToolModeType::BUILD);
    EXPECT_TRUE(EdgeAt({0.0f, 0.0f}, {1.0f, 1.0f}));
    EXPECT_EQ(LastStep(), Actions{TRANSLATE_JOINT});
}

TEST_F(Placement, AnswersOtherTools) {
    Edge({1.5f, 0.0f}, {3.0f, 0.0f});
    EXPECT_FALSE(DrawTool::InPlacementMode());
    Hold({0.0f, 0.0f}, {1.4f, 0.1f});
    EXPECT_TRUE(WasSoundPlayed("ui_build_hover"));
    EXPECT_TRUE(DrawTool::InPlacementMode());
    EXPECT_TRUE(DrawTool::HoveringOnJointInPlacementCircle({}));
    PointAt({3.0f, 0.1f});
    EXPECT_FALSE(WasSoundPlayed("ui_build_hover"));
    EXPECT_FALSE(DrawTool::HoveringOnJointInPlacementCircle({}));
    EXPECT_EQ(DrawTool::GetPlacementDotPosAfterClick(), engine::Vector3(3.0f, 0.0f));
}

}  // namespace
