#pragma once

#include "ui/sandbox/create/SandboxCreatePanel.h"

// The objects that the editor can place. Its file lists them.
class Panel_SandboxCreateObjects : public SandboxCreatePanel {
    FIELDS(Panel_SandboxCreateObjects)
};
