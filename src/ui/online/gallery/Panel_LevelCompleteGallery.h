#pragma once

#include <string>

#include "engine/scene/Component.h"

// Other players' solutions of the level just passed. It fetches none yet.
class Panel_LevelCompleteGallery : public engine::Component {
    FIELDS(Panel_LevelCompleteGallery)
    void Download(const std::string& /*levelId*/) {}
    void HideWaitAndNoReplays() {}
    void DestroySlots() {}
    void Close() {}
};
