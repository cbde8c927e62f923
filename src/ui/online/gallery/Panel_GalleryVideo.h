#pragma once

#include <string>

#include "engine/scene/Component.h"

// Plays one replay of the gallery. Empty so far.
class Panel_GalleryVideo : public engine::Component {
    FIELDS(Panel_GalleryVideo)
    bool IsPointerOverCreatedByName() const { return false; }
    bool IsPointerOverLevelName() const { return false; }
    std::string GetCreatedByToolTipText() const { return {}; }
    std::string GetLevelNameToolTipText() const { return {}; }
};
