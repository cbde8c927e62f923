#pragma once

#include <string>
#include <vector>

#include "engine/core/Files.h"

struct SandboxLayoutData;

enum class BatchUploadSubMode { LOAD_LEVEL, UPLOAD };

// Uploads every saved level to the workshop as a new item, without a test run. For developers: after
// BatchUploadAll, call Process once a frame while `m_Uploading` is true.
class BatchUploadToWorkshop {
  public:
    static inline bool m_Uploading = false;

    static void BatchUploadAll();  // works only in the editor
    static void Process();
    static void Upload();  // uploads the loaded level
    static void Submit(const engine::Bytes& previewBytes, const SandboxLayoutData& saveData);
    static void OnSubmitComplete(const std::string& itemId, const std::string& leaderboardId,
                                 const std::string& failureMessage);

  private:
    static void LoadLevel(const std::string& filename);
    static void UploadIfLoaded(const std::string& filename);

    static inline std::vector<std::string> m_LevelsToUpload;  // file names
    static inline int m_NextLevelToUploadIndex = 0;
    static inline BatchUploadSubMode m_UploadSubMode = BatchUploadSubMode::LOAD_LEVEL;
    static inline bool m_WaitOneMoreFrame = false;
    static inline bool m_WaitingForSubmitToComplete = false;
};
