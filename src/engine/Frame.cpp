#include "engine/Frame.h"

#include "engine/Input.h"
#include "engine/Renderer.h"
#include "engine/Scene.h"
#include "engine/Sound.h"
#include "engine/Tasks.h"
#include "engine/Time.h"
#include "engine/Triggers.h"

namespace engine {

void RunFrame(double realSeconds) {
    Time::BeginFrame(realSeconds);
    Input::BeginFrame();
    while (Time::TakeFixedStep()) {
        RunFixedUpdates();
        ReportTriggers();
    }
    RunUpdates();
    RunTasks();
    RunLateUpdates();
    Sound::Update();
    DrawFrame();
    DestroyDoomed();
}

}  // namespace engine
