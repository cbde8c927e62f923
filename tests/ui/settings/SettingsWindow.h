#pragma once

#include <algorithm>
#include <cstdlib>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/controls/ScrollView.h"
#include "progress/Profile.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"
#include "ui/settings/Panel_Settings.h"

// For tests that change settings in their window, with the pointer.
class SettingsWindow : public GameNotStarted {
  protected:
    static Panel_Settings& Settings() { return *GameUI::m_Instance->m_Settings; }
    template <class T>
    static T& Find(const std::string& name) {
        return *Settings().Object().FindBelow(name)->GetBelow<T>(true);
    }

    static void BootIntoLevel() {
        Boot();
        OpenLevel("FirstBridge");
    }
    static void Open(const std::string& tab) {
        Settings().Open();
        engine::Driver::RunSeconds(0.3);
        Click("Settings/" + tab + "Tab");
    }
    static void Leave(const std::string& button) {
        Click("Settings/" + button);
        engine::Driver::RunSeconds(0.3);
    }
    static void Click(const std::string& path) { EXPECT_EQ(engine::Driver::Click(path), "") << path; }
    static void Choose(const std::string& row, const std::string& item) {
        Click(row + "/DropDown");
        engine::Driver::RunFrames();
        engine::SceneObject& list = *Settings().Object().FindBelow("Dropdown List");
        list.Get<engine::ScrollView>()->ScrollTo(*list.FindBelow(item)->Get<engine::Element>());
        engine::Driver::RunFrames();
        Click(item);
    }
    // Clicks the slider's track at this fraction of its length.
    static void Slide(const std::string& row, float fraction) {
        const engine::Rect track =
            Settings().Object().FindBelow(row)->FindBelow("Track")->Get<engine::Element>()->PixelRect();
        engine::Driver::MoveTo({track.x + fraction * track.width, track.Center().y});
        engine::Driver::Press();
        engine::Driver::Release();
    }

    // Plays in a process of its own, like an earlier session of the game: only its files are left.
    static void RunEarlierSession(void (*play)()) {
        EXPECT_EXIT((play(), std::_Exit(HasFailure())), testing::ExitedWithCode(0), "");
    }
};
