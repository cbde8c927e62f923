#pragma once

#include <memory>
#include <string>

#include "engine/core/Files.h"
#include "engine/core/Saving.h"
#include "foundation/Lives.h"

struct SandboxLayoutData;

// What differs from one way into a level to another.
struct LevelEntry {
    bool withBridge = false;  // the one in its file
    std::string theme = {};   // instead of its own
    // The rewards that the player has chosen for it.
    bool unlimitedBudget = false;
    bool unlimitedMaterial = false;
};

// The level that is loaded, wherever it came from. Each kind of object belongs to its own manager; what
// stands here is the order in which they are emptied, filled and put back after a run.
class Sandbox {
  public:
    using Layout = std::shared_ptr<const SandboxLayoutData>;

    static inline OfEditorVisit<bool> m_AllowedToPanCamera{false};
    static inline OfLevel<std::string> m_CurrentLayoutFileName{};  // the key of its copy in the cloud
    static inline OfLevel<std::string>
        m_CurrentLayoutName{};  // what the player calls it; empty for a new one
    static inline OfLevel<std::string> m_CurrentLayoutHash{};  // the same whatever bridge stands in it
    static inline OfLevel<Layout> m_CurrentLayoutData{};       // what it was loaded from
    static inline OfLevel<Layout> m_SavedLevel{};              // with its bridge; what a new level began as
    static inline OfLevel<Layout> m_LevelBeingSaved{};         // the last of these
    static inline OfLevel<bool> m_UnsavedChanges{false};

    static void Init();
    static void UpdateManual();  // both in the editor
    static void LateUpdateManual();

    // The one way into a level from a file, from wherever the player is, also out of a run. False, and
    // nothing has changed, without a layout or a theme. The game's state is still to be chosen.
    [[nodiscard]] static bool Open(const Layout& layout, const LevelEntry& entry = {});

    // What Open is made of. The level's life ends here, and with it all that belongs to it.
    static void Clear();
    // Into a level that was cleared. Without a layout it gets two banks and an anchor on each.
    static void Load(const std::string& themeName, Layout layoutData, bool loadBridge);
    static void LoadLegacy(const SandboxLayoutData* layoutData);  // of a file that holds only a bridge
    static void StartNewSandbox(const std::string& themeName);
    static void Restore();  // after a run, once the bridge is back

    // The player's own levels. A save that fails tells the player so, and changes nothing here.
    static engine::Saving Save(const std::string& filename, const std::string& displayName);
    // A copy of a level with changes, for the game may end before the player saves it. It goes as soon as he
    // does, or leaves the level. One that outlived the game stands in the list of levels, and goes once it
    // has been opened and saved under another name.
    static void KeepUnsavedChanges();
    static void KeepUnsavedChangesInTime();  // in every frame: whatever happens, a few seconds are lost
    static void LoseUnsavedChanges();        // the player has said so, or taken them back
    static bool IsKeptCopyOfOpenLevel(const std::string& displayName) {
        return m_KeptCopyName == displayName;
    }
    static std::string WithoutUnsavedMark(const std::string& displayName);  // of such a copy; reads its file
    static void TellOfKeptCopy();   // once, to a player who finds an empty level where he left his own
    static void OnBridgeChanged();  // in a level of the player's own, the bridge is saved with it
    static void OnUndoOrRedo();     // may have led back to the saved level
    // From the cloud it comes later. The names are taken over only once the level stands.
    static void LoadLayout(const std::string& layoutFilename, const std::string& displayName);
    static void OnLoadAsyncComplete(const std::string& layoutFilename, const std::string& displayName,
                                    Layout data);
    static const std::string& GetCurrentLayoutName() { return m_CurrentLayoutName; }
    static std::string GetCurrentLayoutFilename();

    static void RegisterBookendTerrains();  // those that the scene came with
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
