/*
 * Finds tool bar buttons for the tutorials, by name or as a list. CampaignTutorial::UpdateManual
 * goes through the list in each update and enables only the buttons that Find returns for the
 * current stage. Both functions read GameUI::m_Instance, so the UI must exist first.
 */
#include "progress/tutorial/TutorialButtons.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Button.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_Clipboard.h"
#include "ui/build/bars/Panel_Materials.h"
#include "ui/build/bars/Panel_Selection.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/results/Panel_LevelFailed.h"
#include "ui/widgets/TwoStateButton.h"

using engine::Button;

namespace TutorialButtons {

std::vector<engine::Ref<Button>> CreateAllButtonsList() {
    const GameUI& ui = *GameUI::m_Instance;
    const Panel_TopBar& top = *ui.m_TopBar;
    // The share button belongs to the failure window, not to the four panels searched below, so it
    // is added by name.
    std::vector<engine::Ref<Button>> buttons{Find("Button_Share")};
    // Includes inactive buttons, since a panel may appear later in the tutorial and its buttons
    // must be disabled then too.
    for (const engine::SceneObject* panel :
         {&ui.m_BottomBar->Object(), &ui.m_Selection->Object(), &ui.m_Clipboard->Object(), &top.Object()})
        for (Button* button : panel->GetAllBelow<Button>(engine::InactiveToo))
            if (button != top.m_MainMenuButton && button != top.m_FasterButton &&
                button != top.m_SlowerButton)
                buttons.push_back(button);
    return buttons;
}

Button* Find(std::string_view name) {
    const GameUI& ui = *GameUI::m_Instance;
    const std::pair<std::string_view, Button*> buttons[] = {
        {"Button_Road", ui.m_Materials->m_RoadButton->m_Button},
        {"Button_Wood", ui.m_Materials->m_WoodButton->m_Button},
        {"Button_Hydraulics", ui.m_Materials->m_HydraulicsButton->m_Button},
        {"Button_StartSim", ui.m_TopBar->m_SimButton},
        {"Button_SelectionTool", ui.m_BottomBar->m_SelectButton},
        {"Button_MoveMode", ui.m_BottomBar->m_MoveButton},
        {"Button_Delete", ui.m_Selection->m_Delete},
        {"Button_Share", ui.m_LevelFailed->m_ShareButton}};
    for (const auto& [known, button] : buttons)
        if (known == name) return button;
    // Null equals no button in the list, so a misspelled name in a stage leaves its button
    // disabled.
    return nullptr;
}

}  // namespace TutorialButtons
