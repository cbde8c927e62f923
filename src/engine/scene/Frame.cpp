#include "engine/scene/Frame.h"

#include "engine/core/AsyncSave.h"
#include "engine/core/Tasks.h"
#include "engine/core/Time.h"
#include "engine/net/Http.h"
#include "engine/picking/Triggers.h"
#include "engine/platform/Input.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneLoading.h"
#include "engine/sound/Playlist.h"
#include "engine/sound/Sound.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/controls/ScreenKeyboard.h"

namespace engine {
namespace {

// Runs everything in a frame except for the drawing. If input is left for another turn, this turn takes only
// half of the remaining time.
void RunTurn(double& secondsLeft) {
    Input::BeginFrame();
    const double seconds = Input::HasPendingReports() ? secondsLeft / 2.0 : secondsLeft;
    secondsLeft -= seconds;
    Time::BeginFrame(seconds);
    SceneLoading::Update();
    Http::Update();
    while (Time::TakeFixedStep()) {
        RunFixedUpdates();
        ReportTriggers();
    }
    SendPointerEvents();
    SendKeyEvents();
    AsyncSave::RunCallbacks();
    RunUpdates();
    RunTasks();
    RunLateUpdates();
    ScreenKeyboard::Update();
    LayOutInterface();
    Playlist::Update();
    Sound::Update();
}

}  // namespace

void RunFrame(double realSeconds) {
    RunTurn(realSeconds);
    while (Input::HasPendingReports()) {
        DestroyQueued();
        RunTurn(realSeconds);
    }
    DrawFrame();
    DestroyQueued();
}

}  // namespace engine
