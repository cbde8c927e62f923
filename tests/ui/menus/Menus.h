#pragma once

#include "engine/core/Log.h"
#include "engine/platform/Driver.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameManager.h"
#include "tests/game/Game.h"
#include "tests/progress/FakeCampaign.h"
#include "ui/GameUI.h"
#include "ui/menus/ActivePanels.h"

// Starts in the main menu as a returning player. FakeCampaign has filled the campaign with levels that are
// all named "Hot Feet".
class Menus : public GameNotStarted {
  protected:
    using Names = std::vector<std::string>;
    using KeyCode = engine::KeyCode;
    using Grade = CampaignLevelStatus;

    void SetUp() override {
        WriteProfileOfReturningPlayer();
        Boot();
        FakeCampaign::Make();
        Settle();
        TakeSounds();
    }

    static CampaignWorld& World(int number) { return *CampaignWorlds::GetWorldByIndex(number - 1); }
    // Earns every mark in these worlds, counted from 1.
    static void EarnAllMarks(std::initializer_list<int> worlds) {
        for (const int number : worlds)
            FakeCampaign::Complete(World(number).m_Levels, Grade::UNDER_BUDGET_NO_BREAKS);
    }

    // Settle waits until windows and cameras are at rest, and the next click can't make a double click. Click
    // and Strike end with it.
    static void Settle() { engine::Driver::RunFrames(7, 0.1); }
    static void Click(std::string_view path) {
        EXPECT_EQ(engine::Driver::Click(path), "") << path;
        Settle();
    }
    static void PressKey(KeyCode key) {
        engine::Driver::PressKey(key);
        Settle();
    }

    static std::string TextOf(std::string_view path) { return engine::Driver::TextOf(path); }
    static Names OpenPanels() {
        Names names;
        for (const auto& panel : ActivePanels::m_Panels) names.push_back(panel->name);
        return names;
    }
    static Names TakeSoundsButHovers() {
        Names sounds = TakeSounds();
        // The level behind the menu makes sounds, too; only those of the interface begin with "ui_".
        std::erase_if(sounds,
                      [](const std::string& id) { return id == "ui_menu_hover" || !id.starts_with("ui_"); });
        return sounds;
    }
};
