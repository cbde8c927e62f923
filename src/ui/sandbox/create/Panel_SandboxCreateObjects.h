#pragma once

#include "ui/sandbox/SandboxDropPanel.h"

// The objects that the editor can place. Its file lists them.
class Panel_SandboxCreateObjects : public SandboxDropPanel {
    FIELDS(Panel_SandboxCreateObjects)
};
