#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Files.h"
#include "engine/platform/CloudFile.h"

// A phone's services for games. Their answers come on the main thread: inside the call, frames later, or
// never.
namespace engine {

// The player's files in the cloud. A file is opened before anything is done with it.
class SavedGames {
  public:
    using FileAnswer = std::function<void(CloudStatus, std::optional<CloudFile>)>;

    virtual ~SavedGames() = default;

    virtual void FetchAll(std::function<void(CloudStatus, std::vector<CloudFile>)> answer) = 0;
    // Makes an empty file when there is none. Of two versions in conflict, the one saved last stays.
    virtual void Open(const std::string& filename, FileAnswer answer) = 0;
    virtual void Read(const CloudFile& file, std::function<void(CloudStatus, const Bytes&)> answer) = 0;
    // An empty cover leaves the file's picture as it is.
    virtual void Commit(const CloudFile& file, const std::string& description, const Bytes& coverPng,
                        const Bytes& data, FileAnswer answer) = 0;
    virtual void Delete(const CloudFile& file) = 0;
};

class GameServices {
  public:
    enum class SignInResult { Success, Canceled, NetworkError, Failed };
    struct Achievement {
        std::string id;
        double percentComplete = 0.0;
    };

    // None on a desktop. A phone's start-up code sets its own before the game boots, and keeps it alive.
    static inline GameServices* instance = nullptr;

    virtual ~GameServices() = default;

    virtual void EnableSavedGames() = 0;
    virtual void Authenticate(std::function<void(SignInResult)> answer) = 0;  // may ask the player, once
    virtual void LoadAchievements(std::function<void(std::vector<Achievement>)> answer) = 0;
    virtual void ReportProgress(const Achievement& achievement,
                                std::function<void(bool accepted)> answer) = 0;
    virtual SavedGames* GetSavedGames() = 0;  // none while the player is not signed in
};

}  // namespace engine
