#pragma once

#include <string>

namespace engine {
class SceneObject;
}

// Shows single panels as they are while nobody plays: for their authors, and for tests that look at all of
// them.
class PanelViewer {
  public:
    // content/panels/<name>.json alone on a screen of this size, before its first frame. None, with an error
    // in the log, when there is no such panel.
    static engine::SceneObject* Open(const std::string& name, int width, int height,
                                     const std::string& language);
    // Open and at rest.
    static engine::SceneObject* Show(const std::string& name, int width, int height,
                                     const std::string& language);
    static bool SavePicture(const std::string& name, int width, int height, const std::string& language,
                            const std::string& file);
};
