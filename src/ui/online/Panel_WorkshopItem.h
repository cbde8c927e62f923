#pragma once

#include <string>

#include "engine/scene/Component.h"

// One level of the workshop. Empty so far.
class Panel_WorkshopItem : public engine::Component {
    FIELDS(Panel_WorkshopItem)
    bool IsPointerOverCreatedByName() const { return false; }
    std::string GetCreatedByToolTipText() const { return {}; }
};
