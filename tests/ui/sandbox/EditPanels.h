/*
 * Lets tests work the sandbox editor as a player would: select an object, find a widget in the
 * panel that opens, click it, type into it or choose from it. The helpers act on the one running
 * UI and on the editor's global selection and undo history, so they expect SetUp to have run.
 * Tests then compare the selected object, the text shown, the undo steps and the mark for unsaved
 * changes, and the last two are reset by being read.
 */
#pragma once

#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/ScrollView.h"
#include "engine/ui/controls/TextField.h"
#include "level/Sandbox.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"
#include "ui/sandbox/Panel_SandboxMenu.h"

// For tests of the editor's panels, on a level with at least one object of each kind. Widgets are looked up
// by name in the panel that is shown.
class EditPanels : public Game {
  protected:
    using Sounds = std::vector<std::string>;

    // The history is emptied and then given the untouched level as its first state, so a test can
    // undo back to it. The closing call to Steps counts that state as seen, and a test's first
    // count starts at 0.
    void SetUp() override {
        Game::SetUp();
        OpenLevelWithBridge("Everything");
        GoTo(GameState::SANDBOX);
        SandboxUndo::Clear();
        SandboxUndo::SnapShot();
        Steps();
    }

    static GameUI& Ui() { return *GameUI::m_Instance; }
    // Something with a component of this kind has to be selected, as the result is dereferenced
    // without a check.
    template <class Kind>
    static Kind& Selected() {
        return *engine::Ref<Kind>(SandboxSelectionSet::GetSelected<Kind>());
    }
    static engine::Vector3 SelectedPosition() { return Selected<SandboxItem>().GetTransform().Position(); }

    // The sounds of opening the panel are dropped, so that a test hears just those of its own
    // actions.
    static void Select(const engine::Component& object) {
        SandboxSelectionSet::ForceSelection(object.Object().Get<SandboxItem>());
        Ui().m_SandboxMenu->MaybeActivateEditSubmenu();
        engine::Driver::RunFrames(2);
        TakeSounds();
    }
    static void SelectFirst(SandboxItemType type) {
        const auto found = std::ranges::find(SandboxItems::m_Items, type, &SandboxItem::m_Type);
        // A failed assertion leaves this function but not the test that called it, which then goes
        // on with the old selection.
        ASSERT_NE(found, SandboxItems::m_Items.end());
        Select(**found);
    }

    // "InputFieldPosX" is the widget of that name, "InputFieldPosX/ButtonIncrease" a child of it.
    static engine::SceneObject& Widget(const std::string& name) {
        // For "InputFieldPosX/ButtonIncrease" the slash is at 14, so the first 14 characters name
        // the widget and the rest from 15 on the child. Objects of the same name outside a scroll
        // view are passed over. A missing widget throws, but a missing child is not checked for.
        const size_t slash = name.find('/');
        for (const engine::Element* element : Ui().Object().GetAllBelow<engine::Element>()) {
            engine::SceneObject& object = element->Object();
            if (object.name != name.substr(0, slash) || !object.GetInParents<engine::ScrollView>()) continue;
            return slash == std::string::npos ? object : *object.FindChild(name.substr(slash + 1));
        }
        throw std::runtime_error("No panel shows " + name);
    }
    static void Click(const engine::SceneObject& widget) {
        // Scrolling comes first, because the pointer is moved to the widget's place on the screen,
        // which is read after the scroll.
        if (auto* view = widget.GetInParents<engine::ScrollView>())
            view->ScrollTo(*widget.Get<engine::Element>());
        engine::Driver::MoveTo(widget.Get<engine::Element>()->PixelRect().Center());
        engine::Driver::Press();
        engine::Driver::Release();
        engine::Driver::RunFrames();
    }
    static void Click(const std::string& name) { Click(Widget(name)); }
    static std::string Shown(const std::string& field) {
        return Widget(field).GetBelow<engine::TextField>()->Text();
    }

    // Returns what the field shows afterwards.
    static std::string Type(const engine::SceneObject& field, std::string_view text) {
        // The reference is used until after Return, so the field must outlive the entry. Its text
        // may differ from what was typed if the panel corrects the value.
        engine::TextField& input = *field.GetBelow<engine::TextField>();
        Click(input.Object());
        engine::Driver::PressKey(engine::KeyCode::Backspace);
        engine::Driver::Type(text);
        engine::Driver::PressKey(engine::KeyCode::Return);
        return input.Text();
    }
    static std::string Type(const std::string& field, std::string_view text) {
        return Type(Widget(field), text);
    }

    static void Choose(const std::string& dropDown, const std::string& option) {
        Click(dropDown);
        const auto& options = Widget(dropDown).Get<engine::DropDown>()->Options();
        // Entries are found by position and text, such as "Item 2: Steel". An option that isn't in
        // the list gets the index past the end, so no widget matches and the lookup throws.
        Click("Item " + std::to_string(std::ranges::find(options, option) - options.begin()) + ": " + option);
    }

    // How many steps of undo were added since the last call.
    int Steps() {
        const int count = static_cast<int>(SandboxUndo::m_States.size());
        return count - std::exchange(m_StepsSeen, count);
    }
    // Reading clears the mark, so the next call tells whether something has changed since this
    // one.
    static bool TakeUnsaved() { return std::exchange(Sandbox::m_UnsavedChanges, false); }

  private:
    int m_StepsSeen = 0;
};
