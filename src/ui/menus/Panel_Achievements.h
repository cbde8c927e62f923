#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/ui/Picture.h"

// The list of achievements. Empty so far.
class Panel_Achievements : public engine::Component {
    FIELDS(Panel_Achievements)
    using Sprites = std::vector<std::shared_ptr<const engine::Picture>>;  // by the achievement's number

    Sprites m_LockedSprites, m_UnlockedSprites;
};
