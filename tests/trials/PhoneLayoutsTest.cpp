#include <cmath>

#include "engine/platform/Device.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/text/Texts.h"
#include "engine/ui/InterfaceCheck.h"
#include "engine/ui/Pointer.h"
#include "tests/game/Game.h"
#include "tests/monkey/UiQuery.h"
#include "tests/trials/Trial.h"

using namespace engine;

namespace {

// Taps on anything, on phones of all sizes and in all languages. After each tap, all that is shown has to
// fit, and be large enough for a fingertip.
class PhoneLayouts : public GameNotStarted {
  protected:
    void SetUp() override {
        WriteProfileOfReturningPlayer();
        Device::SetPhone(true);
        Boot();
    }

    static void Play(Random& random) {
        constexpr struct {
            int width, height;
            float inches;
        } Phones[] = {
            {1334, 750, 4.7f}, {1280, 720, 5.0f}, {1792, 828, 6.1f}, {2400, 1080, 6.5f}, {1024, 768, 7.9f}};
        const auto& [width, height, inches] = Phones[random.Below(std::size(Phones))];
        Device::SetPixelsPerMillimeter(std::hypot(width, height) / inches / 25.4f);
        Screen::SetSize(width, height);
        Texts::SetLanguage(Texts::Languages()[random.Below(Texts::Languages().size())]);
        const char* levels[] = {"1-04", "3-07", "3-C2", "6-06", "Everything"};
        OpenLevelWithBridge(levels[random.Below(std::size(levels))]);
        GoTo(random.Below(3) == 0 ? GameState::SANDBOX : GameState::BUILD);

        std::string actions = std::to_string(width) + " " + Texts::Language();
        for (int step = 0; step < 12 && State() != GameState::MAIN_MENU; step++) {
            const std::vector<UiQuery::Widget> widgets = UiQuery::Widgets();
            if (widgets.empty()) return;
            const UiQuery::Widget& widget = widgets[random.Below(widgets.size())];
            const Vector2 point = widget.rect.Center();
            // The tray of views covers other widgets until something else is pressed.
            if (!UiQuery::CanTouch(widget, point) || widget.name.find("PointOfView") != std::string::npos)
                continue;
            actions += ", " + widget.name;
            for (const bool isDown : {true, false}) {
                Input::ReportTouch(1, point, isDown);
                Driver::RunFrames(2);
            }
            Driver::RunSeconds(0.7);
            ASSERT_EQ(CheckFingertips(), std::vector<std::string>()) << actions;
            std::vector<std::string> faults = CheckInterface();
            // An open tray or list may overlap what lies below it.
            std::erase_if(faults, [](const std::string& fault) {
                return FocusedWidget() || !fault.starts_with("GameUI/") ||
                       fault.find("overlaps") != std::string::npos;
            });
            ASSERT_EQ(faults, std::vector<std::string>()) << actions;
        }
    }
};

TEST_F(PhoneLayouts, FitEveryPhone) {
    Trial::PlayCases([](Fuzzer& fuzzer) { Play(fuzzer.random); });
}

}  // namespace
