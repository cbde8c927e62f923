/*
 * Opens the pause menu over a level and then goes in and out of the settings, comparing the light
 * that gets through the shown veils with the value first taken under the menu. Windows on top may
 * neither add darkness nor take it away, even for a frame, and resuming has to bring back full
 * light.
 */
#include "ui/widgets/Veil.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "tests/game/Game.h"

namespace Driver = engine::Driver;

namespace {

struct Veils : Game {
    // The share of the level's light that the veils let through.
    static float Light() {
        float light = 1.0f;
        for (const engine::Canvas* canvas : engine::Canvas::All())
            for (const engine::ShownWidget& shown : engine::ShownWidgets(*canvas))
                if (const auto* veil = dynamic_cast<const Veil*>(shown.widget)) light *= 1.0f - veil->Shade();
        return light;
    }
};

TEST_F(Veils, KeepTheLevelEquallyDarkUnderAnyNumberOfWindows) {
    OpenLevel("FirstBridge");
    EXPECT_EQ(Light(), 1.0f);
    EXPECT_EQ(Driver::Click("TopBar/MainMenuButton"), "");
    Driver::RunFrames(30);
    const float dark = Light();
    EXPECT_LT(dark, 0.6f);
    for (const std::string button : {"PauseMenu/Settings", "Settings/ControlsTab", "Settings/EditKeyButton",
                                     "Escape", "Settings/Cancel"}) {
        if (button == "Escape")
            Driver::Strike(engine::KeyCode::Escape);
        else
            EXPECT_EQ(Driver::Click(button), "");
        // The check comes before the frame is run, so the moment right after the click counts too.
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
