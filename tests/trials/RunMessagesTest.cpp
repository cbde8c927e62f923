/*
 * Plays campaign levels and challenges with randomly spoiled bridges, and compares two of the
 * game's statements with how the run goes. A case opens a level, takes its bridge as save data,
 * damages that copy, loads it back and lets the vehicles drive at a changed speed. Whether a
 * vehicle is called stuck is gathered during the run, and the reason for a failure is read after
 * it.
 */
#include <algorithm>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/BridgeSave.h"
#include "engine/ui/Label.h"
#include "foundation/Localize.h"
#include "progress/CampaignLevel.h"
#include "progress/CampaignWorlds.h"
#include "sim/GameStateSim.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/game/Game.h"
#include "tests/trials/Trial.h"
#include "ui/GameUI.h"
#include "ui/build/results/Panel_LevelFailed.h"

namespace Driver = engine::Driver;

namespace {

// Runs bridges with pieces that are missing or exchanged. What the game says about the run has to be true.
class RunMessages : public Game {
  protected:
    // Compares the ends of the shown texts, so that whatever stands before the sentence doesn't
    // matter.
    static bool IsSaid(const char* end) {
        return std::ranges::any_of(Driver::ShownTexts(),
                                   [&](const auto& text) { return text.ends_with(end); });
    }

    // Removes some pieces or makes them wood. Returns whether there was road among them.
    static bool Spoil(BridgeSaveData& bridge, engine::Random& random) {
        bool hurtsRoad = false;
        // Takes zero to three pieces, so some bridges stay whole. The test for an empty bridge
        // comes before the draw, which needs a piece to choose from.
        for (size_t count = random.Below(4); count > 0 && !bridge.m_BridgeEdges.empty(); count--) {
            const auto edge = bridge.m_BridgeEdges.begin() +
                              static_cast<std::ptrdiff_t>(random.Below(bridge.m_BridgeEdges.size()));
            // Has to come before the change: afterwards the material is wood, or the iterator is
            // invalid.
            hurtsRoad |= BridgeMaterials::IsRoadMaterial(edge->m_Material);
            if (random.Below(2))
                edge->m_Material = BridgeMaterialType::WOOD;
            else
                bridge.m_BridgeEdges.erase(edge);
        }
        return hurtsRoad;
    }

    static void Play(engine::Random& random) {
        const auto& levels =
            random.Below(3) ? CampaignWorlds::m_AllLevels : CampaignWorlds::m_AllChallengeLevels;
        const std::string& file = levels[random.Below(levels.size())]->m_Filename;
        OpenLevelWithBridge(file.substr(0, file.find('.')));
        BridgeSaveData bridge = BridgeSave::Serialize();
        const bool hurtsRoad = Spoil(bridge, random);
        Bridge::ClearAndLoad(bridge);
        Driver::RunFrames();
        const float pace = 1.0f + 0.5f * random.Next();
        for (Vehicle* vehicle : Vehicles::m_Vehicles) vehicle->SetTargetSpeed(vehicle->m_TargetSpeed * pace);
        Bridge::m_SimulationSpeedIndex = static_cast<int>(2 + random.Below(3));

        SCOPED_TRACE(file);
        StartRun();
        bool wasStuck = false;
        RunUntil(
            [&] {
                // Once set, this stays set, since the text may have gone by the time the run ends.
                wasStuck |= IsSaid(" is stuck. Stop, and try another way.") ||
                            IsSaid(" waits in vain: no later stage sends it on.");
                return GameStateSim::m_LevelPassed || GameStateSim::m_LevelFailed;
            },
            40.0);
        // If the time runs out first, the level has neither passed nor failed, and both checks
        // hold.
        EXPECT_FALSE(wasStuck && GameStateSim::m_LevelPassed)
            << "a vehicle that was said to be stuck has arrived";
        const std::string reason = GameUI::m_Instance->m_LevelFailed->m_FailReasonText->Text();
        EXPECT_FALSE(GameStateSim::m_LevelFailed && !hurtsRoad &&
                     reason.ends_with(Localize::Get("UI_ONLY_ROAD_CARRIES")))
            << "the road was complete, but the game says that only road carries vehicles";
        StopRun();
    }
};

TEST_F(RunMessages, AreTrue) {
    Trial::PlayCases([](Fuzzer& fuzzer) { Play(fuzzer.random); });
}

}  // namespace
