#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>

#include "engine/platform/GameServices.h"

// Stands in for a phone's game services while it exists.
// Its answers wait until the test calls AnswerNext or Settle.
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

    // How the platform behaves.
    bool answersAtOnce = false;
    bool answersTwice = false;
    SignInResult signInResult = SignInResult::Success;
    engine::CloudStatus status = engine::CloudStatus::Success;  // the answer to all questions about files
    std::string opensInstead;                                   // opens this file, whatever was asked for
    bool isSignedIn = false;

    FakeGameServices() { instance = this; }
    ~FakeGameServices() override { instance = nullptr; }

    // Signs in as the game does at its start, which also reads
    // the profile from the cloud. Put files there before.
    void SignIn();
    void AnswerNext();
    // Lets the game send what it has queued, and answers, until nothing is left to do.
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
