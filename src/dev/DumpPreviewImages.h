#pragma once

#include <memory>
#include <string>
#include <vector>

namespace engine {
class Texture;
}
struct CampaignLevel;

enum class DumpMode { ALL, CAMPAIGN, CHALLENGES };
enum class UploadSubMode { LOAD_LEVEL, CAPTURE_PREVIEW };

// The job that draws the campaign's thumbnails: each level as a run shows it, before any bridge is built.
// Whoever starts it calls Process once a frame while m_Dumping holds.
class DumpPreviewImages {
  public:
    static constexpr int THUMB_WIDTH = 640;
    static constexpr int THUMB_HEIGHT = 360;

    static inline bool m_Dumping = false;
    static inline std::shared_ptr<engine::Texture> m_PreviewTexture2D;  // the latest picture
    static inline std::vector<const CampaignLevel*> m_LevelsToDump;
    static inline int m_NextLevelToDumpIndex = 0;
    static inline std::string m_DumpingPath;
    static inline UploadSubMode m_DumpSubMode = UploadSubMode::LOAD_LEVEL;
    static inline bool m_WaitOneMoreFrame = false;
    static inline int m_NumFailed = 0;  // levels that got no picture; the log says why

    // From the main menu only. A negative filter takes all worlds.
    static void DumpPreviews(DumpMode mode, int worldIndexFilter);
    static void Process();
    // Of the level that is loaded, from the building state.
    [[nodiscard]] static bool Dump(const std::string& fullpath);
    static void ForceZedAxisVehiclesToCenter();

  private:
    static void LoadLevel(const CampaignLevel& level);
    static void CapturePreview(const CampaignLevel& level);
};
