#pragma once

namespace engine {
class SceneObject;
}

// Moves a pop-up in front of all open windows. It reads the keys from now on, so the player has to see it,
// whichever window was open.
void BringToFront(engine::SceneObject& panel);
