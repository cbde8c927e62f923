/*
 * Runs one frame in a fixed order: time and input, physics steps, events, updates, layout, sound
 * and drawing.
 */
#include "engine/Frame.h"

#include "engine/Input.h"
#include "engine/Playlist.h"
#include "engine/Renderer.h"
#include "engine/Scene.h"
#include "engine/Sound.h"
#include "engine/Tasks.h"
#include "engine/Time.h"
#include "engine/Triggers.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Pointer.h"

namespace engine {

void RunFrame(double realSeconds) {
    Time::BeginFrame(realSeconds);
    Input::BeginFrame();
    // A frame may hold no step or several, and triggers are reported after each of them.
    while (Time::TakeFixedStep()) {
        RunFixedUpdates();
        ReportTriggers();
    }
    SendPointerEvents();
    SendKeyEvents();
    RunUpdates();
    RunTasks();
    RunLateUpdates();
    LayOutInterface();
    Playlist::Update();
    Sound::Update();
    DrawFrame();
    // Comes last, so that objects doomed during the frame still exist while it is drawn.
    DestroyDoomed();
}

}  // namespace engine
