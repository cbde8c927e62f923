#include "tests/ui/UiScene.h"
#include "ui/menus/ActivePanels.h"
#include "ui/popups/Panel_Status.h"

using namespace engine;
using Names = std::vector<std::string>;

// Panel_Status, the window that says what is in progress and how it has ended.
using Status = UiScene;

TEST_F(Status, CanBeClosedOnlyOnceItHasToldTheOutcome) {
    Panel_Status& status = *GameUI::m_Instance->m_Status;
    status.Complete("Nobody asked");  // ignored, as the window is closed
    EXPECT_FALSE(status.IsActiveAndEnabled());

    status.Open("Working");
    Driver::PressKey(KeyCode::Escape);
    EXPECT_TRUE(ActivePanels::IsTopPanel(status.Object()));
    EXPECT_EQ(Driver::ShownTexts(), Names{"Working"});

    status.Complete("Failed");
    EXPECT_FALSE(status.m_WaitingAnimation->IsActive());
    Driver::PressKey(KeyCode::Escape);
    EXPECT_TRUE(ActivePanels::None());
    EXPECT_EQ(TakeSounds(), Names{});

    status.Open("Working");
    status.Complete("Failed again");
    Driver::RunFrames();
    EXPECT_EQ(Driver::Click("Status/OK"), "");
    EXPECT_FALSE(status.IsActiveAndEnabled());
    EXPECT_EQ(TakeSounds(), Names{"ui_menu_accept"});
}
