#include "dev/PanelViewer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <regex>
#include <set>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Device.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Texts.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/InterfaceCheck.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ScrollBar.h"
#include "ui/build/tooltips/ToolTipText.h"

using namespace engine;

namespace {

std::vector<std::string> PanelNames() {
    std::vector<std::string> names = ListFilesRecursive(ContentPath("panels"), ".json");
    for (std::string& name : names) name.erase(name.rfind('.'));
    return names;
}

std::string CaseName(const testing::TestParamInfo<std::string>& info) {
    std::string name = info.param;
    std::ranges::replace(name, '/', '_');
    return name;
}

// Returns the position, size and text size of each widget, rounded to whole units. Left out are scroll bars,
// which may appear a frame later without moving anything, and the position of animated widgets.
std::vector<std::string> FormOf(const SceneObject& panel) {
    std::vector<std::string> form;
    for (const Element* element : panel.GetAllBelow<Element>()) {
        const SceneObject& object = element->Object();
        if (object.GetInParents<ScrollBar>()) continue;
        const Vector2 place = object.Get<Animator>() ? Vector2() : element->Position(),
                      size = element->Size();
        const auto* label = object.Get<Label>();
        std::string line = object.name;
        for (const float number : {place.x, place.y, size.x, size.y, label ? label->ShownTextSize() : 0.0f})
            line += " " + std::to_string(RoundToInt(number));
        form.push_back(line);
    }
    return form;
}

// Whether the player can read what a button with a symbol does: on it, or in the tooltip that a resting mouse
// or finger shows.
bool HasName(const Button& button) {
    const SceneObject& object = button.Object();
    return !object.FindChild("Icon") || object.GetBelow<Label>(InactiveToo) ||
           object.GetBelow<ToolTipText>(InactiveToo);
}

class EveryPanel : public testing::TestWithParam<std::string> {};

TEST_P(EveryPanel, FitsEveryScreenInEveryLanguage) {
    ASSERT_TRUE(PanelViewer::Show(GetParam(), 1280, 720, "en"));
    for (const auto& [width, height] : {std::pair(1024, 768), {1280, 720}, {1680, 720}, {2560, 720}}) {
        Screen::SetSize(width, height);
        for (const std::string& language : Texts::Languages()) {
            SCOPED_TRACE(std::to_string(width) + " " + language);
            Texts::SetLanguage(language);
            Driver::RunFrames(2);
            for (const std::string& fault : CheckInterface()) ADD_FAILURE() << fault;
        }
    }
    for (const LogLine& line : TakeLog()) EXPECT_EQ(line.level, LogLevel::Info) << line.text;
}

// Controls must be 7 mm wide and high, and as far away from buttons whose effect can't be undone.
TEST_P(EveryPanel, CanBePressedWithAFingerOnEveryPhone) {
    const std::set<std::string> others = {"settings/dev", "settings/other", "streaming/main",
                                          "streaming/options_tab"};
    if (others.contains(GetParam()))
        GTEST_SKIP() << "For developers, for streamers, or with more rows than on a phone";
    const struct {
        int width, height;
        float inches;
    } phones[] = {
        {1334, 750, 4.7f}, {1280, 720, 5.0f}, {1792, 828, 6.1f}, {2400, 1080, 6.5f}, {1024, 768, 7.9f}};
    Device::SetPhone(true);
    for (const auto& [width, height, inches] : phones) {
        SCOPED_TRACE(width);
        Device::SetPixelsPerMillimeter(std::hypot(width, height) / inches / 25.4f);
        SceneObject* panel = PanelViewer::Show(GetParam(), width, height, "en");
        ASSERT_TRUE(panel);
        // A finger beside a button presses that button only if there is a widget under the finger, such as
        // the window's background. A panel that is no child of game_ui is a part of a window and is shown
        // here without that background, so add an invisible one.
        SceneObject& ui = panel->Parent() ? *panel->Parent() : *panel;
        const auto isNamesake = [&](const SceneObject* other) { return other->name == panel->name; };
        if (std::ranges::count_if(ui.Children(), isNamesake) == 1) ui.Add<Image>().m_Color = {0, 0, 0, 0};
        for (const std::string& fault : CheckFingertips()) ADD_FAILURE() << fault;
        for (const Button* button : panel->GetAllBelow<Button>(InactiveToo))
            EXPECT_TRUE(HasName(*button)) << button->Object().name << " has no name";
        // a text field with the focus opens the keyboard, which moves the picture up
        if (FocusedWidget()) continue;
        for (const std::string& language : Texts::Languages()) {
            SCOPED_TRACE(language);
            Texts::SetLanguage(language);
            Driver::RunFrames(2);
            for (const std::string& fault : CheckInterface()) ADD_FAILURE() << fault;
        }
    }
    TakeLog();
}

// A window that opens may animate. Apart from that, nothing may move after the first frame.
TEST_P(EveryPanel, HasItsFormInItsFirstFrame) {
    for (const auto& [width, language] : {std::pair(1280, "en"), {1600, "de"}}) {
        SceneObject* panel = PanelViewer::Open(GetParam(), width, 720, language);
        ASSERT_TRUE(panel);
        Driver::RunFrames();
        const std::vector<std::string> first = FormOf(*panel);
        Driver::RunFrames(10);
        EXPECT_EQ(first, FormOf(*panel)) << language;
        Driver::RunFrames(20);  // some lists get their rows over several frames
        const std::vector<std::string> settled = FormOf(*panel);
        for (const auto& [otherWidth, height] :
             {std::pair{1920, 900}, {2400, 1000}, {1024, 768}, {width, 720}}) {
            Screen::SetSize(otherWidth, height);
            Driver::RunFrames(3);
        }
        EXPECT_EQ(settled, FormOf(*panel))
            << "the panel should look the same again after other window sizes: " << language;
    }
    TakeLog();
}

// Panels use the text sizes and corner radii of the style by name, so that all panels look alike. A number in
// a panel's file would be a size of its own.
TEST(Panels, TakeSizesAndCornersFromTheStyle) {
    const std::regex number(R"re("m_(TextSize|Radius)": *[0-9])re");
    for (const std::string folder : {"panels/", "templates/ui/", "templates/events/"})
        for (const std::string& file : ListFilesRecursive(ContentPath(folder), ".json"))
            EXPECT_FALSE(std::regex_search(*ReadTextFile(ContentPath(folder + file)), number))
                << folder + file;
}

INSTANTIATE_TEST_SUITE_P(PanelViewer, EveryPanel, testing::ValuesIn(PanelNames()), CaseName);

}  // namespace
