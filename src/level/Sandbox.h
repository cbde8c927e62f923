#pragma once

#include <memory>
#include <string>

#include "engine/core/Files.h"
#include "engine/core/Saving.h"
#include "foundation/Lives.h"

struct SandboxLayoutData;

// How a level is opened. The campaign, the workshop and the editor need different options.
struct LevelEntry {
    bool withBridge = false;  // load the bridge that is stored with the level
    std::string theme = {};   // if not empty, replaces the level's own theme
    // Rewards of the campaign that the player has switched on for this level.
    bool unlimitedBudget = false;
    bool unlimitedMaterial = false;
};

// The loaded level, whether it comes from the campaign, the workshop or the player. The level objects belong
// to their managers, such as Rocks. Sandbox calls these managers in a fixed order to clear and load a level,
// and to restore it after a run.
class Sandbox {
  public:
    using Layout = std::shared_ptr<const SandboxLayoutData>;

    static inline OfEditorVisit<bool> m_AllowedToPanCamera{false};
    // Also the key of the level's copy in the cloud.
    static inline OfLevel<std::string> m_CurrentLayoutFileName{};
    static inline OfLevel<std::string>
        m_CurrentLayoutName{};  // the player's name for the level; empty for a new one
    static inline OfLevel<std::string> m_CurrentLayoutHash{};  // of the level without its bridge
    static inline OfLevel<Layout>
        // The record of the loaded level; null for a new one.
        m_CurrentLayoutData{};
    // The level as last loaded or saved, with its bridge. It is compared with the current level to find
    // unsaved changes.
    static inline OfLevel<Layout> m_SavedLevel{};
    static inline OfLevel<Layout> m_LevelBeingSaved{};  // as it was at the latest call of Save()
    static inline OfLevel<bool> m_UnsavedChanges{false};

    static void Init();
    // UpdateManual and LateUpdateManual are called every frame in the level editor.
    static void UpdateManual();
    static void LateUpdateManual();

    // Opens a level from a file, in any game state, even during a run. All ways into a level use this
    // function. Returns false and changes nothing if there is no layout, or if the layout names no theme.
    // Afterwards the caller switches to the game state that shows the level.
    [[nodiscard]] static bool Open(const Layout& layout, const LevelEntry& entry = {});

    // The steps of Open(). Clear() destroys all level objects and resets every static field of type OfLevel.
    static void Clear();
    // Call Clear() first. Without a layout, the new level gets two banks with an anchor on each.
    static void Load(const std::string& themeName, Layout layoutData, bool loadBridge);
    static void LoadLegacy(const SandboxLayoutData* layoutData);  // for old files that hold only a bridge
    static void StartNewSandbox(const std::string& themeName);
    // Restores the level objects after a run; the bridge must have been restored before.
    static void Restore();

    // Saves the player's own level. If that fails, the player gets a warning and the level still counts as
    // unsaved.
    static engine::Saving Save(const std::string& filename, const std::string& displayName);
    // Writes a copy of the level if it has unsaved changes, because the game may end before the player saves.
    // The copy is deleted when the player saves or leaves the level. If the game has ended first, the copy
    // appears in the list of levels, and is deleted once the player has opened it and saved it under another
    // name.
    static void KeepUnsavedChanges();
    // Called every frame. Writes that copy every few seconds, so that a crash costs the player no more than
    // that.
    static void KeepUnsavedChangesInTime();
    static void LoseUnsavedChanges();  // the player discards the changes, or has undone all of them
    static bool IsKeptCopyOfOpenLevel(const std::string& displayName) {
        return m_KeptCopyName == displayName;
    }
    // Returns the level's name without "(unsaved)" if the level is such a copy. Reads its file to find out.
    static std::string WithoutUnsavedMark(const std::string& displayName);
    // When the editor opens an empty level, tells the player once that such a copy waits under "Load".
    static void TellOfKeptCopy();
    // Marks the player's own level as changed, because its bridge is saved with it.
    static void OnBridgeChanged();
    // Undo and redo may lead back to the saved level. Then there are no unsaved changes any more.
    static void OnUndoOrRedo();
    // Loads one of the player's own levels. A level from the cloud arrives some frames later; until then the
    // old one stays.
    static void LoadLayout(const std::string& layoutFilename, const std::string& displayName);
    static void OnLoadAsyncComplete(const std::string& layoutFilename, const std::string& displayName,
                                    Layout data);
    static const std::string& GetCurrentLayoutName() { return m_CurrentLayoutName; }
    static std::string GetCurrentLayoutFilename();

    static void RegisterBookendTerrains();  // adopts the banks that the scene already contains
    static void CreateRandomBookends();
    static void CreateDefaultAnchors();

  private:
    static void OnSaved(const std::string& filename, const std::string& displayName);
    static bool IsAsSaved();
    static void AdoptKeptCopy(const std::string& displayName);
    static void DropKeptCopy();
    static void WriteKeptCopy();

    static inline OfLevel<std::string> m_KeptCopyName{};
    static inline OfLevel<engine::Bytes> m_KeptCopy{};
    static inline OfLevel<float> m_TimeOfKeptCopy{0.0f};
};
