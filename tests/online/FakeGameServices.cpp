/*
 * Answers the game's calls for sign-in, achievements and cloud files from maps in memory. A call
 * wraps its answer in a function for Later, which runs it at once or puts it in waitingAnswers,
 * where AnswerNext and Settle take it from the front. Some of an answer is fixed at the call and
 * some at its delivery: a status changed in between still affects Open, Read and FetchAll, but not
 * Commit.
 */
#include "tests/online/FakeGameServices.h"

#include "engine/core/Time.h"
#include "online/platform/GooglePlayServicesCloudSave.h"
#include "online/platform/GooglePlayServicesManager.h"

using engine::Bytes;
using engine::CloudFile;
using engine::CloudStatus;

void FakeGameServices::SignIn() {
    GooglePlayServicesManager::Init();
    GooglePlayServicesManager::SignIn();
    Settle();
}

// The answer leaves the queue before it runs, as it may queue more answers or call AnswerNext
// itself. If none is waiting, at throws.
void FakeGameServices::AnswerNext() {
    const std::function<void()> answer = waitingAnswers.at(0);
    waitingAnswers.pop_front();
    answer();
}

void FakeGameServices::Settle() {
    for (int turn = 0; turn < 100; turn++) {  // more often than any test needs
        // An answer can make the game queue more to send, so sending and answering take turns. An
        // empty queue doesn't end the loop, as the game may still have something to send.
        GooglePlayServicesCloudSave::UpdateManual();
        while (!waitingAnswers.empty()) AnswerNext();
    }
}

void FakeGameServices::Later(const std::function<void()>& answer) {
    for (int times = answersTwice ? 2 : 1; times > 0; times--) {
        if (answersAtOnce)
            answer();
        else
            waitingAnswers.push_back(answer);
    }
}

// A missing file gives no error, but an empty one with 1 as its time, and isn't added to files.
FakeGameServices::File FakeGameServices::FileOrEmpty(const std::string& filename) const {
    return files.contains(filename) ? files.at(filename) : File();
}

CloudFile FakeGameServices::Describe(const std::string& filename, bool isOpen) const {
    const File file = FileOrEmpty(filename);
    return {filename, file.description, file.lastModifiedTicks, isOpen};
}

void FakeGameServices::Authenticate(std::function<void(SignInResult)> answer) {
    Later([this, answer] {
        // Changes only when the answer is delivered, so GetSavedGames gives null until then. A
        // failed sign-in also ends an earlier one.
        isSignedIn = signInResult == SignInResult::Success;
        answer(signInResult);
    });
}

void FakeGameServices::LoadAchievements(std::function<void(std::vector<Achievement>)> answer) {
    std::vector<Achievement> all;
    for (const auto& [id, percent] : achievements) all.push_back({id, percent});
    Later([answer, all] { answer(all); });
}

void FakeGameServices::ReportProgress(const Achievement& achievement, std::function<void(bool)> answer) {
    const bool accepted = isSignedIn && achievement.id != "NOT_USED";
    if (accepted) achievements[achievement.id] = achievement.percentComplete;
    Later([answer, accepted] { answer(accepted); });
}

void FakeGameServices::FetchAll(std::function<void(CloudStatus, std::vector<CloudFile>)> answer) {
    std::vector<CloudFile> all;
    for (const auto& [filename, file] : files) all.push_back(Describe(filename, false));
    Later([this, answer, all] { answer(status, all); });
}

void FakeGameServices::Open(const std::string& filename, FileAnswer answer) {
    Later([this, filename, answer] {
        if (status != CloudStatus::Success) return answer(status, std::nullopt);
        answer(status, Describe(opensInstead.empty() ? filename : opensInstead, true));
    });
}

void FakeGameServices::Read(const CloudFile& file, std::function<void(CloudStatus, const Bytes&)> answer) {
    Later([this, file, answer] {
        answer(status, status == CloudStatus::Success ? FileOrEmpty(file.filename).bytes : Bytes());
    });
}

void FakeGameServices::Commit(const CloudFile& file, const std::string& description, const Bytes& coverPng,
                              const Bytes& data, FileAnswer answer) {
    const CloudStatus result = status;
    if (result == CloudStatus::Success)
        files[file.filename] = {data, description, engine::Time::UtcTicks(), coverPng};
    // The file is already stored here, and only the answer waits. Describe therefore reports the
    // new time, or the old file's if the commit failed.
    Later([answer, result, written = Describe(file.filename, false)] { answer(result, written); });
}
