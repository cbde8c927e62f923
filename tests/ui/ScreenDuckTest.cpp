/*
 * Measures how much of a level can be seen while windows pile up over it. The light is worked out
 * from the widgets shown on the canvases, taken once under the pause menu, and compared again
 * while settings are opened, walked through and left. It may not drift in any sampled frame, and
 * has to be exactly 1 again after resuming.
 */
#include "ui/widgets/ScreenDuck.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "tests/game/Game.h"

namespace Driver = engine::Driver;

namespace {

struct ScreenDucks : Game {
    // The fraction of the level's light that can still be seen.
    static float Light() {
        // Layers multiply: two ducks at opacity 0.5 would leave 0.5 * 0.5 = 0.25.
        float light = 1.0f;
        for (const engine::Canvas* canvas : engine::Canvas::All())
            for (const engine::ShownWidget& shown : engine::ShownWidgets(*canvas))
                if (const auto* duck = dynamic_cast<const ScreenDuck*>(shown.widget))
                    light *= 1.0f - duck->GetOpacity();
        return light;
    }
};

TEST_F(ScreenDucks, KeepTheLevelEquallyDarkUnderAnyNumberOfWindows) {
    OpenLevel("FirstBridge");
    EXPECT_EQ(Light(), 1.0f);
    EXPECT_EQ(Driver::Click("TopBar/MainMenuButton"), "");
    Driver::RunFrames(30);
    const float dark = Light();
    EXPECT_LT(dark, 0.6f);
    for (const std::string button : {"PauseMenu/Settings", "Settings/ControlsTab", "Settings/EditKeyButton",
                                     "Escape", "Settings/Cancel"}) {
        if (button == "Escape")
            Driver::PressKey(engine::KeyCode::Escape);
        else
            EXPECT_EQ(Driver::Click(button), "");
        for (int frame = 0; frame < 30; frame++) {
            EXPECT_NEAR(Light(), dark, 1e-3f) << button << " " << frame;
            Driver::RunFrames();
        }
    }
    EXPECT_EQ(Driver::Click("PauseMenu/Resume"), "");
    Driver::RunFrames(30);
    EXPECT_EQ(Light(), 1.0f);
}

}  // namespace
