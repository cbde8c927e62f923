/*
 * Steers the running game for tests. Levels are opened and states changed through LevelViewer,
 * mouse input goes through Driver, and results are read from the game's global state. StartRun and
 * FinishRun wait through RunUntil, which advances the game frame by frame, so their limits are
 * game time at 60 frames a second. The order matters: the game must be booted and a level open
 * before StartRun, and FinishRun only waits for the verdict of a run that is already going.
 */
#include "tests/game/Game.h"

#include <algorithm>
#include "bridge/Bridge.h"
#include "dev/LevelViewer.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/sound/Sound.h"
#include "progress/Profile.h"
#include "records/level/LevelText.h"
#include "records/level/SandboxLayoutData.h"
#include "sim/GameStateSim.h"
#include "ui/GameUI.h"
#include "view/Cameras.h"

namespace Driver = engine::Driver;

namespace {

// A failed ASSERT leaves only this function. It keeps an empty layout from reaching Open, but the
// calling test goes on, already marked as failed.
void OpenShipped(const std::string& name, bool withBridge) {
    const LevelViewer::Layout layout = LevelViewer::Find(name);
    ASSERT_TRUE(layout) << "There is no level " << name;
    LevelViewer::Open(name, layout, withBridge);
}

}  // namespace

void GameNotStarted::Boot() {
    ASSERT_TRUE(LevelViewer::Boot());
}

void GameNotStarted::WriteProfileOfReturningPlayer() {
    Profile::Init();
    Profile::m_PlayedTutorial = true;
    ASSERT_TRUE(engine::CreateFolder(engine::PersistentPath(Profile::SAVE_DIRECTORY)));
    ASSERT_TRUE(Profile::Save());
}

void GameNotStarted::OpenLevel(const std::string& name) {
    OpenShipped(name, false);
}

void GameNotStarted::OpenLevelWithBridge(const std::string& name) {
    OpenShipped(name, true);
}

void GameNotStarted::OpenLevelText(const std::string& text) {
    const auto layout = LevelFromText(text, "the test's level");
    ASSERT_TRUE(layout);
    // The name is empty because no file belongs to this level. Open gets a shared copy of the
    // record, which may outlive the local `layout`.
    LevelViewer::Open("", std::make_shared<SandboxLayoutData>(*layout), true);
}

void GameNotStarted::GoTo(GameState state) {
    LevelViewer::GoTo(state);
}

void GameNotStarted::StartRun() {
    GameStateManager::SwitchToState(GameState::SIM);
    // SwitchToState only files a request that a later frame carries out, so the state is awaited
    // together with the first sign of the physics.
    EXPECT_TRUE(RunUntil([] { return State() == GameState::SIM && Bridge::IsSimulating(); }));
}

GameNotStarted::Outcome GameNotStarted::FinishRun(double seconds) {
    if (!RunUntil([] { return GameStateSim::m_LevelPassed || GameStateSim::m_LevelFailed; }, seconds))
        return Outcome::Undecided;
    // If both flags are set, the run counts as passed.
    return GameStateSim::m_LevelPassed ? Outcome::Passed : Outcome::Failed;
}

void GameNotStarted::StopRun() {
    GoTo(GameStateManager::GetPrevState());
}

GameNotStarted::Outcome GameNotStarted::TryBridge(double seconds) {
    StartRun();
    return FinishRun(seconds);
}

bool GameNotStarted::RunUntil(const std::function<bool()>& condition, double seconds) {
    // The condition is tested before each frame, so one that already holds costs no game time.
    // With 0.5 seconds up to 30 frames run, and the last test after the loop sees the result of
    // the 30th.
    for (int frame = 0; frame < seconds * 60.0; frame++) {
        if (condition()) return true;
        Driver::RunFrames();
    }
    return condition();
}

engine::Vector2 GameNotStarted::OnScreen(Vector2 point) {
    return Cameras::MainCamera()->WorldToScreen(point).XY();
}

void GameNotStarted::PointAt(Vector2 point) {
    Driver::MoveTo(OnScreen(point));
}

void GameNotStarted::ClickAt(Vector2 point, int button) {
    PointAt(point);
    Driver::Press(button);
    Driver::Release(button);
}

void GameNotStarted::Drag(Vector2 from, Vector2 to, int button) {
    // Both ends are converted before the button goes down, so a view that moves during the drag
    // doesn't shift the target.
    const Vector2 start = OnScreen(from), end = OnScreen(to);
    Driver::MoveTo(start);
    Driver::Press(button);
    // The stop halfway gives the game a movement with the button held before the pointer reaches
    // its goal: a drag from x = 100 to x = 300 passes 200.
    Driver::MoveTo(Lerp(start, end, 0.5f));
    Driver::MoveTo(end);
    Driver::Release(button);
}

std::vector<std::string> GameNotStarted::TakeSounds() {
    std::vector<std::string> ids;
    for (const engine::PlayedSound& sound : engine::Sound::TakePlayed()) ids.push_back(sound.id);
    return ids;
}

GameUI& GameNotStarted::Ui() {
    return *GameUI::m_Instance;
}

bool GameNotStarted::Shows(const std::string& text) {
    return std::ranges::count(engine::Driver::ShownTexts(), text) > 0;
}

int GameNotStarted::TakeLogged(std::string_view text) {
    int count = 0;
    for (const engine::LogLine& line : engine::TakeLog()) {
        // A line with the text counts once and is never reported, even if it is an error. This is
        // how a test expects an error. An empty text matches every line and so lets all errors
        // pass.
        if (line.text.find(text) != std::string::npos)
            count++;
        else if (line.level == engine::LogLevel::Error)
            ADD_FAILURE() << "An error was logged: " << line.text;
    }
    return count;
}

void GameNotStarted::SaveScreenshot(const std::string& file) {
    EXPECT_TRUE(engine::SaveScreenshot(file));
}
