#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "engine/math/Rect.h"

namespace engine {
class SceneObject;
}

// Looks at each frame of the game, and notes what no single picture shows: a view that jumps, light that
// flashes, and a part of the interface that is there or gone for only a moment, stands elsewhere at first, or
// trembles.
class Watcher {
  public:
    Watcher();
    ~Watcher();

    std::vector<std::string> Take();  // what was found since the last call

    bool seesView = true;  // false while the player's own hand moves the view, which may be sudden

  private:
    struct Sight {
        std::string name;
        engine::Rect place;
        int since = 0, until = 0;  // the first and the last frame in which it was seen
        float way = 0.0f;          // how far it has moved in the last one, in pixels
        float growth = 0.0f;
        int numTurns = 0;  // how often it has begun to shrink instead of growing, or to grow again
    };

    void Look();
    void LookAtView();
    void LookAtLight(float light);
    void See(const engine::SceneObject& widget, const engine::Rect& place);
    void Note(const std::string& finding);

    int m_Frame = 0;
    std::deque<std::vector<engine::Vector2>> m_Places;  // of some points of the level, in the last frames
    std::deque<float>
        m_Light;  // the share of the level's light that the veils let through, in the last frames
    std::map<const engine::SceneObject*, Sight> m_Sights;
    std::vector<std::string> m_Findings;
};
