#pragma once

#include "ui/sandbox/SandboxDropdownPanel.h"

// The tray from which the player drags terrain, anchors and obstacles. They are listed in its content file.
class Panel_SandboxCreateObjects : public SandboxDropdownPanel {
    FIELDS(Panel_SandboxCreateObjects)
};
