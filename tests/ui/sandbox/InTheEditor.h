#pragma once

#include <string>

#include "engine/platform/Driver.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/controls/ScrollView.h"
#include "foundation/utils/UtilsNumbers.h"
#include "level/Sandbox.h"
#include "level/SandboxItem.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"
#include "view/Cameras.h"
#include "view/PointsOfView.h"

// For tests of the level editor, which a returning player has opened from the main menu. The new level has
// two banks, with the edges at x = 0 and x = 12, and an anchor on each at y = 5.
class InTheEditor : public GameNotStarted {
  protected:
    using Selection = SandboxSelectionSet;

    void SetUp() override {
        Utils::SeedRandomIndex(1);
        WriteProfileOfReturningPlayer();
        Boot();
        Settle();
        Click("MainMenuNew/SandboxButton");
        Settle();
        ZoomOut();
    }

    // Between the panels, x from -14 to 17 and y from 0 to 11 are then in sight; only up to 9 below the tray
    // of vehicles, which is higher.
    static void ZoomOut() {
        Cameras::SetOrthographicSize(12.0f);
        Cameras::MainTransform().SetPosition({6.0f, 6.0f, Cameras::MainTransform().Position().z});
        PointsOfView::UpdatePivotBasedOnCamera();
        engine::Driver::RunFrames();
    }

    static size_t Steps() { return SandboxUndo::m_States.size() - 1; }
    static void Settle() { engine::Driver::RunFrames(7, 0.1); }  // until windows and cameras are at rest
    static void PressKey(char letter) { engine::Driver::PressKey(engine::LetterKey(letter)); }
    static void Undo() { PressKey('Z'); }
    static void Redo() { PressKey('Y'); }
    static void WhileHolding(engine::KeyCode key, const std::function<void()>& act) {
        engine::Input::ReportKey(key, true);
        engine::Driver::RunFrames();
        act();
        engine::Input::ReportKey(key, false);
        engine::Driver::RunFrames();
    }

    static void Click(const std::string& path) {
        EXPECT_EQ(engine::Driver::Click(path), "") << path;
        engine::Driver::RunFrames();
    }
    // The path is "Panel/Widget". Scrolls the panel until the widget is in sight.
    static void ScrollTo(const std::string& path) {
        const size_t slash = path.find('/');
        const engine::SceneObject* panel = Ui().Object().FindBelow(path.substr(0, slash));
        const engine::SceneObject* widget =
            panel ? panel->FindBelow(path.substr(slash + 1, path.find('/', slash + 1) - slash - 1)) : nullptr;
        ASSERT_TRUE(widget) << path;
        if (auto* view = widget->GetInParents<engine::ScrollView>())
            view->ScrollTo(*widget->Get<engine::Element>());
    }
    static void Push(const std::string& path) {
        ScrollTo(path);
        Click(path);
    }
    static void TypeInto(const std::string& row, const std::string& text) {
        Push(row + "/InputField");
        engine::Driver::PressKey(engine::KeyCode::Delete);
        engine::Driver::Type(text);
        engine::Driver::PressKey(engine::KeyCode::Return);
    }

    // Moves the pointer onto a picture in the trays, such as "Objects/Rock" or "Vehicles/Van".
    // Opens the tray if it is closed.
    static void PointAtTile(const std::string& tile) {
        const std::string path = "SandboxCreate" + tile;
        if (!engine::Driver::GetClickFailureReason(path).empty())
            Click(path.substr(0, path.find('/')) + "Button");
        EXPECT_EQ(engine::Driver::MoveOver(path), "");
    }
    // Drags the picture to `at`, or only clicks it. Returns the new object, which is selected.
    static SandboxItem* Place(const std::string& tile, std::optional<Vector2> at = {}) {
        PointAtTile(tile);
        engine::Driver::Press();
        if (at) PointAt(*at);
        engine::Driver::Release();
        engine::Driver::RunFrames();
        return Selection::GetSelectedItem();
    }
    static Vector2 PositionOf(const engine::Component& thing) { return thing.GetTransform().Position().XY(); }
};
