#pragma once

#include <memory>
#include <string>

#include "engine/core/AsyncSave.h"
#include "foundation/ScopedState.h"

struct SandboxLayoutData;

// Options for opening a level. They depend on where the player opens it from: campaign, workshop or editor.
struct OpenLevelOptions {
    bool withBridge = false;  // also build the bridge that is stored with the level
    std::string theme = {};   // replaces the level's own theme, unless empty
    // Rewards that the player has earned and switched on for this level.
    bool unlimitedBudget = false;
    bool unlimitedMaterial = false;
};

// The level that is loaded. It owns no objects: each kind has its own manager (Vehicles, Rocks ...). Sandbox
// calls these managers in the right order, and saves the player's own levels.
class Sandbox {
  public:
    using Layout = std::shared_ptr<const SandboxLayoutData>;

    static inline EditorScoped<bool> m_AllowedToPanCamera{false};
    static inline LevelScoped<std::string> m_CurrentLayoutFileName{};  // also the key in the cloud
    // The name that the player sees; empty for a level that was never saved.
    static inline LevelScoped<std::string> m_CurrentLayoutName{};
    // MD5 of the loaded level without its bridge.
    static inline LevelScoped<std::string> m_CurrentLayoutHash{};
    static inline LevelScoped<Layout> m_CurrentLayoutData{};  // the record that the level was loaded from
    static inline LevelScoped<bool> m_UnsavedChanges{false};

    static void Init();
    static void UpdateManual();  // called in every frame of the editor, as is LateUpdateManual
    static void LateUpdateManual();
    static void UpdateSpawnTransform();  // everything will start from where it is now

    // Replaces the loaded level by `layout`. May be called in every state of the game, also during a run; the
    // caller chooses the next state. Returns false and changes nothing if `layout` is null or has no theme.
    [[nodiscard]] static bool Open(const Layout& layout, const OpenLevelOptions& options = {});

    // The steps of Open. Clear destroys all objects and resets everything that is `LevelScoped`.
    static void Clear();
    // Expects a cleared level. If `layoutData` is null, the level gets two banks with an anchor on each.
    static void Load(const std::string& themeName, Layout layoutData, bool loadBridge);
    static void LoadLegacy(const SandboxLayoutData* layoutData);  // for old files that hold only a bridge
    static void StartNewSandbox(const std::string& themeName);
    static void Restore();  // resets all objects after a run; the bridge has to be rebuilt before

    // Saves the level under a name that the player has chosen. If writing fails, the player gets a message
    // and the level keeps its old name.
    static engine::AsyncSave Save(const std::string& filename, const std::string& displayName);
    // What the player has saved or opened, including the bridge; null if he has deleted its file. The level
    // has unsaved changes unless it is equal to that.
    static void SetSavedLevel(Layout level);
    static void RefreshUnsavedChanges() { SetSavedLevel(m_SavedLevel); }
    static void DiscardUnsavedChanges();  // the player doesn't want them
    static void OnBridgeChanged();  // the bridge is part of the player's own levels, so they need to be saved
    // Opens one of the player's own levels, with its bridge. A file that is only in the cloud is fetched
    // first, so the level may change some frames later.
    static void LoadLayout(const std::string& layoutFilename, const std::string& displayName);
    static void OnLoadAsyncComplete(const std::string& layoutFilename, const std::string& displayName,
                                    Layout data);
    static const std::string& GetCurrentLayoutName() { return m_CurrentLayoutName; }
    static std::string GetCurrentLayoutFilename();

    static void RegisterBookendTerrains();  // adopts the banks that are part of the scene file
    static void CreateRandomBookends();
    static void CreateDefaultAnchors();

  private:
    static void OnSaved(const std::string& filename, const std::string& displayName);

    static inline LevelScoped<Layout> m_SavedLevel{};
    static inline LevelScoped<Layout> m_LevelBeingSaved{};  // by the latest Save, perhaps not yet written
};
