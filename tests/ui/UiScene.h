#pragma once

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/core/Time.h"
#include "engine/platform/Driver.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Sound.h"
#include "ui/GameUI.h"

// For tests of panels that need no level: the whole interface, with the game's time stopped as while
// building. Panels have to move and answer all the same.
class UiScene : public testing::Test {
  protected:
    UiScene() {
        engine::Time::SetScale(0.0f);
        engine::MakeFromTemplate("panels/game_ui");
        engine::Driver::RunFrames();
    }
    static std::vector<std::string> TakeSounds() {
        std::vector<std::string> ids;
        for (const engine::PlayedSound& sound : engine::Sound::TakePlayed()) ids.push_back(sound.id);
        return ids;
    }
    static engine::SceneObject& Show(const char* panel) {
        engine::SceneObject* shown = engine::MakeFromTemplate(panel, &GameUI::m_Instance->Object());
        engine::Driver::RunFrames();
        return *shown;
    }
};
