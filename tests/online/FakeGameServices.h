#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>

#include "engine/platform/GameServices.h"

// A phone's game services for as long as it lives. Its answers wait until the test lets them through.
class FakeGameServices : public engine::GameServices, public engine::SavedGames {
  public:
    struct File {
        engine::Bytes bytes;
        std::string description = {};
        int64_t lastModifiedTicks = 1;  // UTC
        engine::Bytes cover = {};
    };

    std::map<std::string, File> files;
    std::map<std::string, double> achievements;
    std::deque<std::function<void()>> waitingAnswers;

    // How it misbehaves.
    bool answersAtOnce = false;
    bool answersTwice = false;
    SignInResult signInResult = SignInResult::Success;
    engine::CloudStatus status = engine::CloudStatus::Success;  // of all that is asked about files
    std::string opensInstead;                                   // the name of a wrong file
    bool isSignedIn = false;

    FakeGameServices() { instance = this; }
    ~FakeGameServices() override { instance = nullptr; }

    // The game's whole sign-in, which reads the profile. Put files into the cloud before.
    void SignIn();
    void AnswerNext();
    // Answers, and turns the game's queues, until nothing is left to do.
    void Settle();

    void EnableSavedGames() override { m_HasSavedGames = true; }
    void Authenticate(std::function<void(SignInResult)> answer) override;
    void LoadAchievements(std::function<void(std::vector<Achievement>)> answer) override;
    void ReportProgress(const Achievement& achievement, std::function<void(bool)> answer) override;
    SavedGames* GetSavedGames() override { return isSignedIn && m_HasSavedGames ? this : nullptr; }

    void FetchAll(std::function<void(engine::CloudStatus, std::vector<engine::CloudFile>)> answer) override;
    void Open(const std::string& filename, FileAnswer answer) override;
    void Read(const engine::CloudFile& file,
              std::function<void(engine::CloudStatus, const engine::Bytes&)> answer) override;
    void Commit(const engine::CloudFile& file, const std::string& description, const engine::Bytes& coverPng,
                const engine::Bytes& data, FileAnswer answer) override;
    void Delete(const engine::CloudFile& file) override { files.erase(file.filename); }

  private:
    void Later(const std::function<void()>& answer);
    File FileOrEmpty(const std::string& filename) const;
    engine::CloudFile Describe(const std::string& filename, bool isOpen) const;

    bool m_HasSavedGames = false;
};
