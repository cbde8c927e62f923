#pragma once

#include "engine/scene/Component.h"

// How far the upload of a replay is. Empty so far.
class Panel_ShareReplayStatus : public engine::Component {
    FIELDS(Panel_ShareReplayStatus)
};
