#pragma once

#include <functional>

#include "engine/scene/Ref.h"

// Work that happens later, always on the main thread. What belongs to an owner ends with it.
namespace engine {

enum class Easing { Linear, In, Out, InOut, InQuartic };
enum class Loop { Once, Restart, PingPong };
enum class Clock { Unscaled, Scaled };  // the game builds at time scale 0, so most of it runs unscaled

float Ease(Easing easing, float t);

void CallAfterSeconds(Entity* owner, float seconds, std::function<void()> call,
                      Clock clock = Clock::Unscaled);
void CallAfterFrames(Entity* owner, int frames, std::function<void()> call);
// Once in every frame from this one on, until it answers false.
void CallEveryFrame(Entity* owner, std::function<bool()> call);

struct TweenSettings {
    float seconds = 1.0f;
    float delay = 0.0f;
    Easing easing = Easing::Linear;
    Loop loop = Loop::Once;
    Clock clock = Clock::Unscaled;
};

// Calls `change` with the eased share of the way, 0 to 1, in every frame, the last one exactly at its end.
// `kind` names what is tweened, so that all tweens of one kind can be stopped for one owner.
void Tween(Entity* owner, int kind, const TweenSettings& settings, std::function<void(float)> change,
           std::function<void()> ended = {});
void StopTweens(Entity* owner, int kind);

void RunTasks();  // for the frame loop

}  // namespace engine
