/*
 * Makes one undo or redo step and leads the player to what it changed. Step notes the selection,
 * the level and the text of each input field, makes the step and compares. A changed budget or
 * option is named in a message, a changed selection switches the submenu, and otherwise the first
 * field with a new text is scrolled into view.
 */
#include "ui/sandbox/SandboxSteps.h"

#include "engine/ui/controls/ScrollView.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/Localize.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "records/level/SandboxLayoutData.h"
#include "ui/GameUI.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/fields/SandboxInputField.h"

namespace {

// The budget and the options of the level can't be seen in the level itself. If a step has changed them, this
// names the button that shows them, unless their panel is open.
void SayWhereChangeIs(const SandboxLayoutData& before, const SandboxLayoutData& now) {
    const GameUI& ui = *GameUI::m_Instance;
    const struct {
        const char* button;
        bool isHidden;
    } places[] = {
        {"UI_SANDBOX_TAB_BUDGET", before.m_Budget != now.m_Budget && !ui.m_SandboxResources->IsOn()},
        {"UI_SANDBOX_TAB_LEVEL", before.m_Settings != now.m_Settings && !ui.m_SandboxSettings->IsOn()}};
    for (const auto& [button, isHidden] : places) {
        // The text is built even if nothing is hidden, because TakeBack needs the same words to
        // find an earlier message.
        const std::string words = Localize::Get("UI_CHANGE_IS_UNDER", Localize::Get(button));
        if (isHidden)
            GameUI::ShowMessage(ScreenMessageLocation::TOP_CENTER, words, 4.0f);
        else
            ScreenMessage::m_TopCenter->TakeBack(words);  // may still be there from the step before
    }
}

}  // namespace

void SandboxSteps::Step(bool back) {
    Panel_SandboxMenu& menu = *GameUI::m_Instance->m_SandboxMenu;
    // Must come before the notes below, so that they describe the level as it is right before the
    // step.
    SandboxUndo::FinishEdit();
    const auto selected = SandboxSelectionSet::m_Items;
    // Keeps hold of the old state, since the step makes m_CurrentState another one.
    const auto level = SandboxUndo::m_CurrentState->m_State;
    const auto fields = menu.Object().GetAllBelow<SandboxInputField>();
    std::vector<std::string> values;
    for (const SandboxInputField* field : fields) values.push_back(field->m_InputField->Text());

    back ? SandboxUndo::PrevSnapShot() : SandboxUndo::NextSnapShot();
    SayWhereChangeIs(*level, *SandboxUndo::m_CurrentState->m_State);
    if (SandboxSelectionSet::m_Items != selected) return menu.MaybeActivateEditSubmenu();
    // values[i] is the old text of fields[i], so both lists must keep their order. A changed field
    // outside a scroll view is passed over.
    for (size_t i = 0; i < fields.size(); i++) {
        if (fields[i]->m_InputField->Text() == values[i]) continue;
        if (auto* view = fields[i]->Object().GetInParents<engine::ScrollView>())
            return view->ScrollTo(*fields[i]->Object().Get<engine::Element>());
    }
}
