#include "game/input/GameStateCommonInput.h"

#include "ui/menus/ActivePanels.h"

bool GameStateCommonInput::IgnoreKeyboardInputForPanel(const engine::SceneObject& panel) {
    return !ActivePanels::IsTopPanel(panel);
}

bool GameStateCommonInput::IgnoreKeyboardInput() {
    return !ActivePanels::None();
}
