#pragma once

#include <memory>
#include <string>

#include "foundation/GameState.h"

struct SandboxLayoutData;

// Opens a level of the real game directly, without its menus. For tests, and for people who draw or design
// levels. Its functions run frames, so they can't be called from inside one.
class LevelViewer {
  public:
    using Layout = std::shared_ptr<const SandboxLayoutData>;

    // Starts the game and runs frames until the first level or the main menu is open. Returns false if that
    // doesn't happen.
    [[nodiscard]] static bool Boot();
    static void SkipTutorials();  // otherwise a new player is offered them first
    // Loads a shipped level by the name of its file without the extension. Returns null if there is none.
    static Layout Find(const std::string& name);

    // Both end in the state BUILD, with all windows closed. A campaign level in its own theme is opened as
    // such, any other level as one of the player's own.
    static void Open(const std::string& name, const Layout& layout, bool withBridge);
    static void OpenInTheme(const std::string& name, const Layout& layout, bool withBridge,
                            const std::string& theme);
    // Switches to the state, and runs frames until its camera is at rest.
    static void GoTo(GameState state);
};
