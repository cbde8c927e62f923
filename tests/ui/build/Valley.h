#pragma once

#include "engine/platform/Driver.h"
#include "engine/ui/InterfaceCheck.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"

// For tests of the interface around building:
// opens a small level, and clicks and draws in it as a player does.
class Valley : public GameNotStarted {
  protected:
    using Names = std::vector<std::string>;

    void SetUp() override {
        WriteProfileOfReturningPlayer();
        Boot();
    }

    // Opens a level with one car and a gap of 8 m between two anchors at height 5.
    // `more` adds keys to its file.
    static void OpenValley(const std::string& more = R"("m_Budget": {"m_CashBudget": 4500})") {
        OpenLevelText(R"({"m_ThemeStubKey": "PineMountains",
            "m_Anchors": [{"m_Pos": [0, 5, 0], "m_IsAnchor": true, "m_Guid": "left"},
                          {"m_Pos": [8, 5, 0], "m_IsAnchor": true, "m_Guid": "right"}],
            "m_TerrainStretches": [{"m_TerrainIslandType": "Bookend"},
                                   {"m_Pos": [8, 0, 0], "m_TerrainIslandType": "Bookend", "m_Flipped": true}],
            "m_Vehicles": [{"m_Pos": [-3, 5.12], "m_PrefabName": "CompactCar", "m_Mass": 400, "m_Guid": "car",
                            "m_TargetSpeed": 4, "m_Acceleration": 5, "m_DesiredAcceleration": 5}],
            "m_VehicleStopTriggers": [{"m_Pos": [11, 5.12], "m_Height": 3, "m_PrefabName": "VictoryFlag",
                                       "m_StopVehicleGuid": "car"}],
            "m_EventTimelines": [{"m_Stages": [{"m_Units": [{"m_Guid": "car"}]}]}], )" +
                      more + "}");
        TakeSounds();
    }

    static void Click(std::string_view path) {
        EXPECT_EQ(engine::Driver::Click(path), "") << path;
        engine::Driver::RunFrames();  // the bars follow in the next frame
    }
    static std::string TextOf(std::string_view path) { return engine::Driver::TextOf(path); }

    // Draws pieces from point to point, slowly enough that no two drags make a double click.
    static void Build(const std::vector<Vector2>& points) {
        for (size_t i = 1; i < points.size(); i++) {
            Drag(points[i - 1], points[i]);
            engine::Driver::RunSeconds(0.6);
        }
    }
    static void BuildDeck() { Build({{0, 5}, {2, 5}, {4, 5}, {6, 5}, {8, 5}}); }
    static void BuildTruss() {
        Build({{0, 5}, {1, 6.5f}, {2, 5}, {3, 6.5f}, {4, 5}, {5, 6.5f}, {6, 5}, {7, 6.5f}, {8, 5}});
        Build({{1, 6.5f}, {3, 6.5f}, {5, 6.5f}, {7, 6.5f}});
    }
};
