#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Files.h"
#include "engine/platform/CloudFile.h"

// Interfaces to the game services of a phone. Callbacks run on the main thread: before the function returns,
// some frames later, or never.
namespace engine {

// The player's saved games in the cloud. A file has to be opened before it can be used.
class SavedGames {
  public:
    using FileAnswer = std::function<void(CloudStatus, std::optional<CloudFile>)>;

    virtual ~SavedGames() = default;

    virtual void FetchAll(std::function<void(CloudStatus, std::vector<CloudFile>)> answer) = 0;
    // Creates an empty file if there is none. If there are two conflicting versions, the one that was saved
    // last counts.
    virtual void Open(const std::string& filename, FileAnswer answer) = 0;
    virtual void Read(const CloudFile& file, std::function<void(CloudStatus, const Bytes&)> answer) = 0;
    // If `coverPng` is empty, the file keeps its picture.
    virtual void Commit(const CloudFile& file, const std::string& description, const Bytes& coverPng,
                        const Bytes& data, FileAnswer answer) = 0;
    virtual void Delete(const CloudFile& file) = 0;
};

// The phone's sign-in, achievements and saved games.
class GameServices {
  public:
    enum class SignInResult { Success, Canceled, NetworkError, Failed };
    struct Achievement {
        std::string id;
        double percentComplete = 0.0;
    };

    // Null on a desktop. On a phone, the start-up code sets this before the game boots, and keeps the object
    // alive.
    static inline GameServices* instance = nullptr;

    virtual ~GameServices() = default;

    virtual void EnableSavedGames() = 0;
    // May ask the player, but only once.
    virtual void Authenticate(std::function<void(SignInResult)> answer) = 0;
    virtual void LoadAchievements(std::function<void(std::vector<Achievement>)> answer) = 0;
    virtual void ReportProgress(const Achievement& achievement,
                                std::function<void(bool accepted)> answer) = 0;
    virtual SavedGames* GetSavedGames() = 0;  // null while the player isn't signed in
};

}  // namespace engine
