/*
 * Fills a level by pressing tray pictures and checks where each new object lands. Play picks the
 * device and the level, then chooses ten tiles at random and hands each press to CheckPress, which
 * examines the item that is selected afterwards. A touching neighbour counts as a failure only if
 * HadRoom finds a free place. Nothing is removed between presses, so earlier objects take up room
 * for later ones.
 */
#include <algorithm>
#include <cmath>

#include "engine/platform/Device.h"
#include "engine/ui/Interface.h"
#include "foundation/ValueText.h"
#include "level/SandboxItems.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "level/themes/ThemeStub.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/water/WaterBlocks.h"
#include "tests/trials/RandomEdits.h"
#include "tests/trials/Trial.h"
#include "ui/sandbox/create/SandboxCreateObjectListener.h"

using namespace engine;
using enum SandboxItemType;

namespace {

// Presses each picture in the trays several times in a row, wherever the player looks. What appears has to be
// seen, and free of the ground and of other objects, if there was room.
class PressedTiles : public RandomEdits {
  protected:
    // Compares the boxes in x and y only, so depth doesn't matter. Extents are half sizes: with
    // 1.0 and 0.5 the reach is 1.5, and centres 1.47 apart touch while centres 1.49 apart don't,
    // because an overlap up to 0.02 is tolerated. Water and items without extents are passed over,
    // and a pillar counts only against another pillar.
    static const SandboxItem* FindTouching(const SandboxItem& item, const Box& box) {
        const auto touches = [&](const SandboxItem* other) {
            const Box bounds = other->Bounds();
            const Vector3 distance = bounds.center - box.center, reach = bounds.extents + box.extents;
            return other != &item && other->m_Type != WATER && bounds.extents != Vector3() &&
                   (other->m_Type != PILLAR || item.m_Type == PILLAR) &&
                   std::fabs(distance.x) < reach.x - 0.02f && std::fabs(distance.y) < reach.y - 0.02f;
        };
        const auto found = std::ranges::find_if(SandboxItems::m_Items, touches);
        return found == SandboxItems::m_Items.end() ? nullptr : *found;
    }
    // There is always room in the air, but not always between the banks.
    static bool HadRoom(const SandboxItem& item) {
        const auto* vehicle = item.Object().Get<ZedAxisVehicle>();
        const bool isBoat = vehicle && vehicle->m_Type == ZedAxisVehicleType::BOAT;
        // Only these kinds depend on the ground or the water, so only they need the search below.
        if (!isBoat && item.m_Type != TERRAIN && item.m_Type != ROCK && item.m_Type != SUPPORT_PILLAR)
            return true;
        const float right = PositionOf(*TerrainIslands::GetRightTerrain()).x;
        // How far the middle of the box lies above the item's position. With 0.4, a boat on water
        // at height 2 is tried at 2.4.
        const float height = item.Bounds().center.y - PositionOf(item).y;
        Box box = item.Bounds();
        box.extents.x += 0.25f;  // objects are moved in the grid's steps, but may not stand on its lines
        // Tries places from the left terrain's position to the right one's, at the item's present
        // height unless it is a boat. A boat skips each x without water. The item itself never
        // blocks a place, as FindTouching leaves it out.
        for (float x = PositionOf(*TerrainIslands::GetLeftTerrain()).x; x < right; x += 0.25f) {
            const WaterBlock* water = WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(x);
            box.center = {x, isBoat && water ? water->m_Height + height : box.center.y};
            if ((water || !isBoat) && !FindTouching(item, box)) return true;
        }
        return false;
    }

    static void CheckPress(const std::string& tile, bool isFinger) {
        PointAtTile(tile);
        Driver::UseFinger(isFinger);
        Driver::Press();
        Driver::Release();
        Driver::UseFinger(false);
        // The selection and the bounds are read only after this, when the new item has come to
        // rest.
        Settle();
        const SandboxItem* item = Selection::GetSelectedItem();
        if (!item) return;  // the bank has no room for another vehicle
        const Box box = item->Bounds();
        const Vector2 middle = OnScreen(box.center.XY());
        // The middle must be on the screen and not covered by the interface.
        EXPECT_TRUE(Rect::FromCorners({}, Screen::Size()).Contains(middle) && HitTest(middle).empty())
            << "It can't be seen.";
        // Items of type VEHICLE may overlap others. Boats and the like have a different type and
        // are checked.
        const SandboxItem* other = item->m_Type == VEHICLE ? nullptr : FindTouching(*item, box);
        EXPECT_FALSE(other && HadRoom(*item))
            << "At " << ValueText(PositionOf(*item)) << ", it touches " << other->Object().name;
    }

    void Play() {
        const bool isPhone = OneIn(2);
        Device::SetPhone(isPhone);
        const std::vector<std::string> levels = Levels();
        const std::string level = OneIn(3) ? "" : levels[m_Random.Below(levels.size())];
        GoTo(GameState::BUILD);
        if (!level.empty()) OpenLevelWithBridge(level);
        GoTo(GameState::SANDBOX);
        if (level.empty()) Sandbox::StartNewSandbox(Theme::Stub().m_ThemeName);
        PointAtTile("Vehicles/Van");  // the tray gets its pictures when it is opened first
        // Includes inactive objects, so pictures in trays that are closed now can be chosen too.
        const auto tiles = Ui().Object().GetAllBelow<SandboxCreateObjectListener>(InactiveToo);
        for (int i = 0; i < 10; i++) {
            const SandboxCreateObjectListener& listener = *tiles[m_Random.Below(tiles.size())];
            const bool isVehicle = listener.m_Category == VEHICLE || listener.m_Category == ZED_AXIS_VEHICLE;
            const std::string tile = (isVehicle ? "Vehicles/" : "Objects/") + listener.Object().name;
            // The changed view stays for the tiles that follow, and the next change adds to it.
            if (OneIn(3)) {
                Cameras::SetOrthographicSize(9.0f + 4.0f * m_Random.Next());
                Cameras::MainTransform().Translate(Vector2(15.0f * m_Random.Next(), 5.0f * m_Random.Next()));
                PointsOfView::UpdatePivotBasedOnCamera();
            }
            SCOPED_TRACE((isPhone ? "on a phone in " : "in ") + (level.empty() ? "a new level" : level) +
                         ": " + tile);
            for (size_t presses = 1 + m_Random.Below(4); presses > 0; presses--) CheckPress(tile, isPhone);
        }
    }
};

TEST_F(PressedTiles, GetFreePlacesInSight) {
    Trial::PlayCases([this](Fuzzer& fuzzer) {
        // Must come before Play, which draws its choices from m_Random.
        m_Random = fuzzer.random;
        Play();
    });
}

}  // namespace
