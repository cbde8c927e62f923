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

// Draws the thumbnails of the campaign's levels: each level as it looks during a run, but without a bridge.
// For developers: after DumpPreviews, call Process once a frame while `m_Dumping` is true.
class DumpPreviewImages {
  public:
    static constexpr int THUMB_WIDTH = 640;
    static constexpr int THUMB_HEIGHT = 360;

    static inline int m_ResolutionScale =
        1;  // factor for both sizes; the campaign shows its pictures enlarged
    static inline bool m_Dumping = false;
    static inline std::shared_ptr<engine::Texture> m_PreviewTexture2D;  // the latest picture
    static inline std::vector<const CampaignLevel*> m_LevelsToDump;
    static inline std::string m_DumpingPath;
    static inline int m_NumFailed = 0;  // levels without a picture; the log says why

    // Works only in the main menu. A negative worldIndexFilter includes all worlds.
    static void DumpPreviews(DumpMode mode, int worldIndexFilter);
    static void Process();
    // Draws the loaded level. The game has to be in the state BUILD.
    [[nodiscard]] static bool Dump(const std::string& fullpath);
    static void ForceZedAxisVehiclesToCenter();

  private:
    static void LoadLevel(const CampaignLevel& level);
    static void CapturePreview(const CampaignLevel& level);

    static inline int m_NextLevelToDumpIndex = 0;
    static inline UploadSubMode m_DumpSubMode = UploadSubMode::LOAD_LEVEL;
    static inline bool m_WaitOneMoreFrame = false;
};
