#pragma once

namespace engine {

// One turn of the frame loop. Its order is part of the game's behaviour:
// input -> finished loads and replies -> fixed steps, each with its trigger reports -> pointer events, then
// key events, to the widgets -> updates -> delayed calls, tweens, animators -> late updates -> layout ->
// drawing -> destruction of what was doomed.
void RunFrame(double realSeconds);

}  // namespace engine
