#pragma once

#include <string>

#include "engine/scene/Component.h"

// Tells that something takes a while, and how it ended.
class Panel_Status : public engine::Component {
    FIELDS(Panel_Status)
    void Open(const std::string& text);
    void Complete(const std::string& text);
    void Close();
};
