#pragma once

namespace engine {

// What a slow frame brings of a stroke, a click or several keys is played in as many turns, each with its
// share of the time, and only the last is drawn: so the same hand has the same result on a slow machine. The
// order of a turn is part of the game's behaviour: input -> finished loads and replies -> fixed steps, each
// with its trigger reports -> pointer events, then key events, to the widgets -> updates -> delayed calls,
// tweens, animators -> late updates -> layout -> drawing -> destruction of what was doomed.
void RunFrame(double realSeconds);

}  // namespace engine
