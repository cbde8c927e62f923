#include "engine/Frame.h"

#include "engine/Scene.h"
#include "engine/Tasks.h"
#include "engine/Time.h"

namespace engine {

void RunFrame(double realSeconds) {
    Time::BeginFrame(realSeconds);
    while (Time::TakeFixedStep()) RunFixedUpdates();
    RunUpdates();
    RunTasks();
    RunLateUpdates();
    DestroyDoomed();
}

}  // namespace engine
