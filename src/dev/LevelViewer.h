#pragma once

#include <memory>
#include <string>

#include "foundation/GameState.h"

struct SandboxLayoutData;

// Goes straight to a level of the real game, past its menus: for those who draw and design levels, and for
// tests. These run frames of their own, so they are not for calls from inside one.
class LevelViewer {
  public:
    using Layout = std::shared_ptr<const SandboxLayoutData>;

    // From the boot scene on, until the first level or the menu stands. False when that doesn't come.
    [[nodiscard]] static bool Boot();
    static void SkipTutorials();  // else a new player would be offered them
    // Of a shipped level, by its file's name without the extension. None when there is no such level.
    static Layout Find(const std::string& name);

    // Both end in the building state with nothing in the way. A level of the campaign is played as such, any
    // other as one of the player's own.
    static void Open(const std::string& name, const Layout& layout, bool withBridge);
    static void OpenInTheme(const std::string& name, const Layout& layout, bool withBridge,
                            const std::string& theme);
    // Runs frames until the state has begun and its camera is at rest.
    static void GoTo(GameState state);
};
