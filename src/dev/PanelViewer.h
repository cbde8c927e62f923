#pragma once

#include <string>

#include "engine/core/FileResult.h"

namespace engine {
class SceneObject;
}

// Shows a single panel without a running game. For people who make panels, and for tests that check all of
// them.
class PanelViewer {
  public:
    // Opens content/panels/<name>.json alone on a screen of this size, before its first frame. Returns null
    // and logs an error if there is no such panel.
    static engine::SceneObject* Open(const std::string& name, int width, int height,
                                     const std::string& language);
    // Like Open, but also runs half a second of frames, so that animations have ended.
    static engine::SceneObject* Show(const std::string& name, int width, int height,
                                     const std::string& language);
    static engine::FileResult SaveScreenshot(const std::string& name, int width, int height,
                                             const std::string& language, const std::string& file);
};
