/*
 * Checks the verdicts on submitted scores, first by running the whole game program as a process of
 * its own and then by calling LeaderboardValidate inside the test. Submit and SubmitToWorkshop
 * open a level, work out its cost and store the packed bridge at the service. The resulting words
 * are the command line: level id, item id or "false", score and bridge address. The verdict is
 * read back from the log, where VerdictsIn joins whatever it finds, so a missing or doubled
 * verdict shows up as a different text.
 */
#include "online/rankings/LeaderboardValidate.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <sstream>

#include "bridge/BridgeSave.h"
#include "bridge/Budget.h"
#include "dev/LevelViewer.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Window.h"
#include "foundation/utils/Utils.h"
#include "progress/Campaign.h"
#include "progress/CampaignLevel.h"
#include "records/level/SandboxLayoutData.h"
#include "sim/GameStateSim.h"
#include "tests/online/service/WebService.h"
#include "tests/sim/Course.h"

namespace {

using Words = std::vector<std::string>;

// All verdicts in a log, one directly after the other. There should be just one.
std::string VerdictsIn(const std::string& log) {
    constexpr std::string_view Start = "LeaderBoardValidate:";
    std::string verdicts;
    std::istringstream lines(log);
    // Ordinary messages have a space after the prefix and a verdict has none. Two verdicts of
    // "true" would give "truetrue" and so fail a comparison with "true". A line that is just the
    // prefix is harmless, as indexing a string at its size gives a zero character.
    for (std::string line; std::getline(lines, line);)
        if (line.starts_with(Start) && line[Start.size()] != ' ') verdicts += line.substr(Start.size());
    return verdicts;
}

// The game's own program, which is built beside the tests, in a process of its own.
class RunningProgram {
  public:
    RunningProgram(Words words, std::string logPath) : m_LogPath(std::move(logPath)) {
        // The program's path goes in front as the first argument. This must happen before the
        // pointers are collected, because inserting may move the strings.
        words.insert(words.begin(),
                     std::filesystem::read_symlink("/proc/self/exe").replace_filename("zorvane2"));
        std::vector<char*> arguments;
        for (std::string& word : words) arguments.push_back(word.data());
        // posix_spawn finds the end of the arguments by this null pointer.
        arguments.push_back(nullptr);
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        // The program's log is what it writes to standard error. The file isn't emptied when it is
        // opened, so each run needs a path of its own.
        posix_spawn_file_actions_addopen(&files, STDERR_FILENO, m_LogPath.c_str(), O_WRONLY | O_CREAT, 0600);
        EXPECT_EQ(posix_spawn(&m_Id, arguments[0], &files, nullptr, arguments.data(), environ), 0);
        posix_spawn_file_actions_destroy(&files);
    }

    std::string ServeToItsEnd(WebService& service) const {  // returns its log
        // Starts as a failure, so that a program that was never started doesn't pass for one that
        // ended well.
        int status = -1;
        // The service runs in this very thread. A blocking wait would leave the program's
        // downloads unanswered and neither side would go on, so the loop looks for the end without
        // blocking and serves in between.
        for (; m_Id && waitpid(m_Id, &status, WNOHANG) == 0; usleep(2000)) service.Serve();
        const std::string log = engine::ReadTextFile(m_LogPath).value_or("");
        EXPECT_EQ(status, 0) << log;
        return log;
    }

  private:
    pid_t m_Id = 0;
    std::string m_LogPath;
};

// LeaderboardValidate, with which a service checks a score that was sent in: the game runs the bridge again
// without a window, and logs a verdict.
class Validation : public Course {
  protected:
    // `logged` is a part of the log that must appear besides the verdict. An empty one matches any
    // log.
    struct Case {
        Words values;
        std::string verdict, logged;
    };
    struct Submission {
        std::string levelId, score, address;
    };

    // What a player sends for the level's own bridge, after this change.
    Submission Submit(const std::string& level, const std::function<void(BridgeSaveData&)>& change = {}) {
        // Works on a copy, so that a change to the bridge doesn't reach the layout that Find
        // returns for later calls.
        const auto layout = std::make_shared<SandboxLayoutData>(*LevelViewer::Find(level));
        if (change) change(layout->m_Bridge);
        // Must come before the lines below, which read the id, the cost and the bridge of the
        // level that is open.
        LevelViewer::Open(level, layout, true);
        return {Campaign::m_CurrentLevel->m_Id,
                std::to_string(engine::RoundToInt(Budget::CalculateBridgeCost())),
                Store(BridgeSave::Serialize())};
    }

    std::string Store(const BridgeSaveData& bridge) {
        return service.Store(Utils::ZipPayload(bridge.SerializeBinary()));
    }

    static void Check(const Case& wanted, const std::string& log) {
        EXPECT_EQ(VerdictsIn(log), wanted.verdict) << log;
        EXPECT_NE(log.find(wanted.logged), std::string::npos) << wanted.logged << " is not in\n" << log;
    }

    // Discards earlier log lines and initializes the validation again, because several runs follow
    // each other in one process. Otherwise the verdict of one run could be counted for the next.
    void StartHere(Words values) {
        engine::TakeLog();
        values.insert(values.begin(), "-validateScore");
        LeaderboardValidate::Init();
        LeaderboardValidate::StartFromCommandline(values);
    }

    static std::string TakeLogText() {
        std::string log;
        for (const engine::LogLine& line : engine::TakeLog()) {
            // A wrong or failed submission is an expected outcome and mustn't be logged as an
            // error of the game, so an error line fails the test.
            EXPECT_NE(line.level, engine::LogLevel::Error) << line.text;
            log += line.text + "\n";
        }
        return log;
    }

    // Opens this->level with its bridge, and returns what checks a score in it.
    Words SubmitToWorkshop(const std::string& id) {
        const std::string payload = service.Store(Utils::ZipPayload(level.SerializeBinary()));
        service.StoreAt("/v1/internal/item/" + id + "/read",
                        R"({"id":")" + id + R"(","payload":")" + payload + R"("})");
        Open();
        return {"L", id, std::to_string(engine::RoundToInt(Budget::CalculateBridgeCost())),
                Store(BridgeSave::Serialize())};
    }

    WebService service;
};

TEST_F(Validation, TheProgramJudgesAScoreAndEndsByItself) {
    const auto [level, score, honest] = Submit("1-01");
    // Just one edge of the bridge is left, so this one fails without being a cheat.
    Submission falling = Submit("1-01", [](BridgeSaveData& bridge) { bridge.m_BridgeEdges.resize(1); });
    // An id that pretends to be a verdict when it is logged.
    BridgeSaveData forging = BridgeSave::Serialize();
    // Serialize has just read the falling bridge, so this has to stand before the next Submit
    // opens another. The id begins with a line break: logged as it is, it would put a line with
    // the verdict "true" into the log, and VerdictsIn would return more than "false".
    forging.m_HydraulicsController.m_Phases.emplace_back().m_HydraulicsPhaseGuid =
        "\nLeaderBoardValidate:true\n";
    falling.address = Store(forging);
    const Submission cheated =
        Submit("1-01", [](BridgeSaveData& bridge) { bridge.m_BridgeJoints[0].m_Pos.y += 3.0f; });
    const Submission unheardOf = Submit("1-01", [](BridgeSaveData& bridge) {
        // Copies the last edge under a new id, so that its material is what sets it apart from an
        // honest one.
        BridgeEdgeProxy& edge = bridge.m_BridgeEdges.emplace_back(bridge.m_BridgeEdges.back());
        edge.m_Guid = "extra";
        edge.m_Material = BridgeMaterialType::BUNGINE_ROPE;  // a material that players don't have
    });
    const Case cases[] = {{{level, "false", score, honest}, "true", ""},
                          {{level, "false", unheardOf.score, unheardOf.address}, "false", "CHEAT: "},
                          {{level, "false", "1", honest},
                           "false",
                           "Simulated score of " + score + " differs from expected score of 1\n"},
                          {{level, "false", cheated.score, cheated.address}, "false", "CHEAT: "},
                          {{level, "false", falling.score, falling.address}, "false", "Could not find"},
                          {{level, "false", score, service.StoreAt("/damaged", "no bridge")},
                           "false",
                           "Failed to load savefile"},
                          {{level, "false", score}, "ERROR", "missing"}};

    // The child inherits these variables. The folder doesn't exist yet, and its absence at the end
    // shows that a validation saves nothing.
    const std::string home = testing::TempDir() + "home";
    setenv("XDG_DATA_HOME", home.c_str(), 1);
    setenv("TMPDIR", testing::TempDir().c_str(), 1);
    unsetenv("DISPLAY");  // as on a server
    for (size_t i = 0; i < std::size(cases); i++) {
        Words words = cases[i].values;
        words.insert(words.begin(), "-validateScore");
        const std::string log =
            RunningProgram(words, testing::TempDir() + "log" + std::to_string(i)).ServeToItsEnd(service);
        Check(cases[i], log);
        // Looks in both directions: a wrong score, a falling bridge or a damaged file must not be
        // reported as a cheat.
        EXPECT_EQ(log.find("CHEAT") != log.npos, cases[i].logged == "CHEAT: ") << log;
    }
    EXPECT_FALSE(engine::FolderExists(home));  // nothing is stored
}

TEST_F(Validation, GivesOneVerdictWhateverBecomesOfTheProcessThatJudges) {
    // Returns the verdicts in the log of the calling process only, whatever the child wrote into
    // its own.
    const auto judge = [](const std::function<void()>& act) {
        engine::TakeLog();
        LeaderboardValidate::Init();
        LeaderboardValidate::RunInChildProcess(act);
        return VerdictsIn(TakeLogText());
    };
    // The child dies before it can judge, so the parent has to give the verdict in its place.
    EXPECT_EQ(judge([] { std::raise(SIGKILL); }), "ERROR");
    // The child has given its verdict, so the parent adds none. A second one here would make two
    // for a single score.
    EXPECT_EQ(judge([] { LeaderboardValidate::LogVerdict(LeaderboardValidateResult::PASS); }), "");
}

TEST_F(Validation, LevelsOfTheWorkshopAndOfTheWeekAreFetchedFirst) {
    const auto [level, score, bridge] = Submit("1-01");
    const std::string payload =
        service.Store(Utils::ZipPayload(LevelViewer::Find("1-01")->SerializeBinary()));
    // The same shape serves for items of the Workshop and, inside an array, for the list of weekly
    // challenges.
    const auto item = [](const std::string& id, const std::string& address) {
        return R"({"id":")" + id + R"(","week":1,"payload":")" + address + R"("})";
    };
    service.StoreAt("/v1/internal/item/7/read", item("7", payload));
    service.StoreAt("/v1/internal/item/gone/read", item("gone", service.Address("/gone")));
    service.StoreAt("/v1/internal/item/bad/read", item("bad", service.StoreAt("/bad", "no level")));
    service.StoreAt("/content/manifests/weeklyChallenges.json", "[" + item("3", payload) + "]");
    BridgeSaveData vast;
    vast.m_BridgeJoints.resize(20'001);  // more than any honest bridge has
    // A weekly challenge is found by its level id, so its words have no item id and the score
    // comes second. "WC.3" matches id 3 in the list, while "WC.4" matches none. A level outside
    // the campaign needs an item id, so "L" with "false" is an error. A download that fails is
    // also an error, but a bridge with too many parts is judged "false".
    const Case cases[] = {
        {{}, "ERROR", "missing"},
        {{level, "false", score, Store(vast)}, "false", "too many parts"},
        {{"WC.3", "12x", bridge}, "ERROR", "Could not parse score from: 12x\n-validateScore\nWC.3\n"},
        {{level, "false", score, "file:///etc/passwd"}, "ERROR", "savefile download failure"},
        {{"L", "false", score, bridge}, "ERROR", "but itemID is false"},
        {{"L", "8", score, bridge}, "ERROR", "Failed to get Workshop ItemID: 8"},
        {{"L", "gone", score, bridge}, "ERROR", "payload download failure"},
        {{"L", "bad", score, bridge}, "ERROR", "Failed to load Workshop LevelID: L"},
        {{"WC.3", score, bridge}, "true", "Download Workshop payload success"},
        {{"WC.4", score, bridge}, "ERROR", "Failed to get Workshop ItemID: WC.4"},
        {{"L", "7", score, bridge}, "true", "Download Workshop payload success"}};
    for (const Case& wanted : cases) {
        StartHere(wanted.values);
        service.Settle();
        // Most of these cases end while their input is still being read or fetched. Only those
        // whose simulation has begun have a run to finish.
        if (LeaderboardValidate::IsRunning()) FinishRun();
        engine::Driver::RunFrames(2);
        Check(wanted, TakeLogText());
    }
}

// On a busy machine, a frame may take seconds.
TEST_F(Validation, CountsStepsAndNotSecondsUntilAVehicleHangs) {
    // Stands outside `judge` so that the number of frames of the last run can still be compared at
    // the end.
    int numFrames = 0;
    const auto judge = [&](const Words& values, double frameSeconds) {
        StartHere(values);
        EXPECT_TRUE(service.SettleUntil(LeaderboardValidate::IsRunning));
        std::string verdict;
        // The limit ends the loop if no verdict comes, and `judge` then returns an empty text.
        for (numFrames = 0; numFrames < 10'000 && verdict.empty(); numFrames++) {
            engine::Driver::RunFrames(1, frameSeconds);
            verdict = VerdictsIn(TakeLogText());
        }
        return verdict;
    };
    // The second scooter pushes against the first, which waits for its time.
    Banks(4.0f);
    FirmRoad({0.0f, Deck}, {4.0f, Deck});
    // A delay of 100 s is longer than the 75 s after which the stuck car below is given up. So
    // neither a vehicle that waits for its time nor one that is held up by it may be taken for
    // hanging.
    Car("patient", {-3.0f, Ground}, {8.0f, Ground}, "Vespa").m_TimeDelaySeconds = 100.0f;
    Car("pushing", {-6.0f, Ground}, {6.0f, Ground}, "Vespa");
    Timeline({{"patient", "pushing"}});
    const Words patient = SubmitToWorkshop("patient");
    // The same steps must lead to the same verdict, whether a frame takes no time, one step's time
    // or 6 s.
    for (const double frameSeconds : {0.0, 1.0 / 60.0, 0.3, 6.0})
        EXPECT_EQ(judge(patient, frameSeconds), "true") << frameSeconds;

    Banks(4.0f);
    FirmRoad({0.0f, Deck}, {4.0f, Deck});
    // Without acceleration the car never sets off, although its time has come.
    Car("stuck", {-3.0f, Ground}, {6.0f, Ground}).m_Acceleration = 0.0f;
    Timeline({{"stuck"}});
    const Words stuck = SubmitToWorkshop("stuck");
    // The run without any time comes last, because the check below uses the frame count it leaves
    // behind.
    for (const double frameSeconds : {0.3, 0.0})
        EXPECT_EQ(judge(stuck, frameSeconds), "false") << frameSeconds;
    // At 60 steps a second, 75 s are 4500 steps, and with one step to a frame also about 4500
    // frames.
    EXPECT_NEAR(numFrames, 75 * 60, 30) << "without any time, a frame makes one step";
}

TEST_F(Validation, NeedsNoClockToGetAcrossAndGivesUpAfterHalfAMinute) {
    const auto [level, score, bridge] = Submit("1-01");
    // The ASSERT leaves only this lambda and not the test, so the checks after each call still
    // run.
    const auto start = [&, values = Words{level, "false", score, bridge}] {
        StartHere(values);
        ASSERT_TRUE(service.SettleUntil(LeaderboardValidate::IsRunning));
        engine::Driver::RunFrames(3, 0.0);
    };
    start();
    // A run goes on from frame to frame, even if no time passes between them.
    for (int frame = 0; frame < 2000 && !engine::Window::IsEnding(); frame++)
        engine::Driver::RunFrames(1, 0.0);
    EXPECT_EQ(VerdictsIn(TakeLogText()), "true");

    start();
    // Moves the clock past the limit of half a minute instead of simulating that long. The bridge
    // is the one that has just passed, so only the time can change the verdict.
    GameStateSim::m_ElapsedSeconds = 30.1f;
    engine::Driver::RunFrames(2);
    EXPECT_EQ(VerdictsIn(TakeLogText()), "TIMED_OUT");
}

}  // namespace
