#pragma once

#include <functional>

#include "engine/scene/Ref.h"

// Calls functions in later frames, always on the main thread. If a task has an owner, it ends when the owner
// is destroyed.
namespace engine {

enum class Easing { Linear, In, Out, InOut, InQuartic };
enum class Loop { Once, Restart, PingPong };
// Most of the game uses Unscaled, because the time scale is 0 while the player builds.
enum class Clock { Unscaled, Scaled };

float Ease(Easing easing, float t);

void CallAfterSeconds(Entity* owner, float seconds, std::function<void()> call,
                      Clock clock = Clock::Unscaled);
void CallAfterFrames(Entity* owner, int frames, std::function<void()> call);
// Calls the function once in each frame, from this one on, until it returns false.
void CallEveryFrame(Entity* owner, std::function<bool()> call);

struct TweenSettings {
    float seconds = 1.0f;
    float delay = 0.0f;
    Easing easing = Easing::Linear;
    Loop loop = Loop::Once;
    Clock clock = Clock::Unscaled;
};

// Changes something gradually: calls `change` in every frame with a number that goes from 0 to 1 as the
// easing says. The last call is made with exactly 1. `kind` identifies what is being changed, so that
// StopTweens() can stop all tweens of one kind that an owner has.
void Tween(Entity* owner, int kind, const TweenSettings& settings, std::function<void(float)> change,
           std::function<void()> ended = {});
void StopTweens(Entity* owner, int kind);

void RunTasks();  // called by the frame loop

}  // namespace engine
