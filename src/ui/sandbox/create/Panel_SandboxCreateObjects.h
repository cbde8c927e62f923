#pragma once

#include "ui/sandbox/SandboxDropPanel.h"

// The tray from which the player drags terrain, anchors and obstacles. They are listed in its content file.
class Panel_SandboxCreateObjects : public SandboxDropPanel {
    FIELDS(Panel_SandboxCreateObjects)
};
