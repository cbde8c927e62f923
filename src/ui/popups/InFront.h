#pragma once

namespace engine {
class SceneObject;
}

// For a question that may come at any time: whoever has the keys must be seen, so it stands in front of all
// windows that are open.
void PutInFront(engine::SceneObject& panel);
