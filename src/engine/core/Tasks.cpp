#include "engine/core/Tasks.h"

#include <cmath>
#include <vector>

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"

namespace engine {
namespace {

// A function that is called in every frame until it has finished.
struct Task {
    Ref<Entity> owner;
    bool isOwned = false;
    bool isDone = false;
    int kind = -1;               // as passed to Tween(); -1 for tasks that StopTweens() can't stop
    std::function<bool()> step;  // returns false when it has finished
};

std::vector<Task>& Tasks() {
    static std::vector<Task> tasks;
    return tasks;
}

void AddTask(Entity* owner, int kind, std::function<bool()> step) {
    Tasks().push_back({owner, owner != nullptr, false, kind, std::move(step)});
}

float FrameTimeOf(Clock clock) {
    return clock == Clock::Scaled ? Time::FrameTime() : Time::UnscaledFrameTime();
}

// Returns where a tween is after this number of rounds, from 0 to 1.
float ProgressInLoop(Loop loop, float passed) {
    if (loop == Loop::Once) return Clamp01(passed);
    if (loop == Loop::Restart) return passed - std::floor(passed);
    const float there = passed - 2.0f * std::floor(passed / 2.0f);
    return there <= 1.0f ? there : 2.0f - there;
}

}  // namespace

float Ease(Easing easing, float t) {
    const float left = 1.0f - t;
    switch (easing) {
        case Easing::In:
            return t * t;
        case Easing::Out:
            return 1.0f - left * left;
        case Easing::InOut:
            return t < 0.5f ? 2.0f * t * t : 1.0f - 2.0f * left * left;
        case Easing::InQuartic:
            return t * t * t * t;
        default:
            return t;
    }
}

void CallAfterSeconds(Entity* owner, float seconds, std::function<void()> call, Clock clock) {
    AddTask(owner, -1, [=, left = seconds]() mutable {
        left -= FrameTimeOf(clock);
        if (left > 0.0f) return true;
        call();
        return false;
    });
}

void CallAfterFrames(Entity* owner, int frames, std::function<void()> call) {
    AddTask(owner, -1, [=, left = frames]() mutable {
        if (--left > 0) return true;
        call();
        return false;
    });
}

void CallEveryFrame(Entity* owner, std::function<bool()> call) {
    AddTask(owner, -1, std::move(call));
}

void Tween(Entity* owner, int kind, const TweenSettings& settings, std::function<void(float)> change,
           std::function<void()> ended) {
    AddTask(owner, kind, [=, passed = -settings.delay]() mutable {
        passed += FrameTimeOf(settings.clock);
        if (passed < 0.0f) return true;
        const float rounds = settings.seconds > 0.0f ? passed / settings.seconds : 1.0f;
        change(Ease(settings.easing, ProgressInLoop(settings.loop, rounds)));
        if (settings.loop != Loop::Once || rounds < 1.0f) return true;
        if (ended) ended();
        return false;
    });
}

void StopTweens(Entity* owner, int kind) {
    for (Task& task : Tasks())
        if (task.kind == kind && task.owner == owner) task.isDone = true;
}

void RunTasks() {
    // Tasks may add others, which start in the next frame. Because the list may then move in memory, each
    // access uses the index.
    const size_t count = Tasks().size();
    for (size_t i = 0; i < count; i++) {
        if (Tasks()[i].isDone || (Tasks()[i].isOwned && !Tasks()[i].owner)) {
            Tasks()[i].isDone = true;
            continue;
        }
        std::function<bool()> step = std::move(Tasks()[i].step);
        const bool goesOn = step();
        Tasks()[i].step = std::move(step);
        if (!goesOn) Tasks()[i].isDone = true;
    }
    std::erase_if(Tasks(), [](const Task& task) { return task.isDone; });
}

}  // namespace engine
