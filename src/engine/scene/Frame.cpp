#include "engine/scene/Frame.h"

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

void RunFrame(double realSeconds) {
    Time::BeginFrame(realSeconds);
    Input::BeginFrame();
    SceneLoading::Update();
    Http::Update();
    while (Time::TakeFixedStep()) {
        RunFixedUpdates();
        ReportTriggers();
    }
    SendPointerEvents();
    SendKeyEvents();
    RunUpdates();
    RunTasks();
    RunLateUpdates();
    ScreenKeyboard::Update();
    LayOutInterface();
    Playlist::Update();
    Sound::Update();
    DrawFrame();
    DestroyDoomed();
}

}  // namespace engine
