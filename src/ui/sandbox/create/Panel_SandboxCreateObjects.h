#pragma once

#include "ui/sandbox/SandboxDropPanel.h"

// The tray of objects that can be placed in the editor. They are listed in
// content/panels/sandbox/create_objects.json.
class Panel_SandboxCreateObjects : public SandboxDropPanel {
    FIELDS(Panel_SandboxCreateObjects)
};
