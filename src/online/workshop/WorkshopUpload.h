#pragma once

#include <functional>
#include <string>

class Command;
struct WorkshopUploadBody;
namespace engine {
class HttpForm;
}

// Uploads a level to the workshop: as a new item if `itemId` is empty, otherwise in place of that item's
// level.
class WorkshopUpload {
  public:
    // Both ids are empty if the upload failed.
    using OnUploadLevelDelegate = std::function<void(
        const std::string& itemId, const std::string& leaderboardId, const std::string& failureMessage)>;

    static void UploadLevelAsync(const std::string& itemId, const WorkshopUploadBody& body,
                                 OnUploadLevelDelegate callback);
    static Command CreateCommand(const std::string& itemId, const WorkshopUploadBody& body);
    static engine::HttpForm CreateUploadForm(const WorkshopUploadBody& body);
};
