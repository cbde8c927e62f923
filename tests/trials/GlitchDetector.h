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
class GlitchDetector {
  public:
    GlitchDetector();
    ~GlitchDetector();

    std::vector<std::string> TakeFindings();  // what was found since the last call

    bool checksView = true;  // false while the player's own hand moves the view, which may be sudden

  private:
    struct TrackedWidget {
        std::string name;
        engine::Rect rect;
        int firstFrame = 0, lastFrame = 0;  // the first and the last frame in which it was seen
        float shift = 0.0f;                 // how far it has moved in the last one, in pixels
        float growth = 0.0f;
        int numReversals = 0;  // between growing and shrinking
    };

    void CheckFrame();
    void CheckView();
    void CheckBrightness(float brightness);
    void Track(const engine::SceneObject& widget, const engine::Rect& rect);
    void Report(const std::string& finding);

    int m_Frame = 0;
    std::deque<std::vector<engine::Vector2>> m_LevelPoints;  // on the screen, in the last frames
    std::deque<float> m_Brightness;  // of the level behind the windows, in the last frames
    std::map<const engine::SceneObject*, TrackedWidget> m_Widgets;
    std::vector<std::string> m_Findings;
};
