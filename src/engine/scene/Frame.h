#pragma once

namespace engine {

// Plays one frame. After a slow frame, several input events may have arrived at once. Then the frame is
// divided into turns, each with a part of the events and of the time, and only the last turn is drawn. So a
// player's actions have the same result on a slow machine.
//
// The order within a turn is part of the game's behavior: input; finished downloads and loads; fixed steps,
// each followed by its trigger events; pointer and key events for widgets; updates; delayed calls, tweens and
// animators; late updates; layout of the interface. After the drawing, objects are destroyed for which
// Destroy() was called.
void RunFrame(double realSeconds);

}  // namespace engine
