/*
 * Runs one seeded player through the booted game and fails the test on whatever the checker or the
 * gesture check finds. SetUp prepares the player's files, boots the game and attaches the online
 * service for some seeds. Then Play asks the monkey for act after act, and Do writes each one
 * down, carries it out, checks it and reports. The seed settles the input, the edition and the
 * kind of player, a pattern that repeats after 20 seeds. With MONKEY_FOLDER set, the run also
 * leaves its acts, a report and the monkey's memory behind.
 */
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <optional>
#include <utility>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/platform/Window.h"
#include "foundation/utils/UtilsNumbers.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "saves/SandboxLayout.h"
#include "tests/game/Game.h"
#include "tests/monkey/ActionPlayer.h"
#include "tests/monkey/GestureCheck.h"
#include "tests/monkey/InvariantChecker.h"
#include "tests/monkey/Monkey.h"
#include "tests/monkey/OnlineEdition.h"
#include "ui/popups/PopUpMessage.h"

namespace {

namespace Driver = engine::Driver;

// An unset variable reads as empty, because a std::string must not be built from a null pointer.
std::string Setting(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

// Lets a monkey play for a short while, always in the same way for a seed. tools/monkey asks for longer
// visits by these environment variables:
//   MONKEY_FOLDER   holds the player's files and the memories of monkeys before, and gets "acts" and "report"
//   MONKEY_SEED, MONKEY_FRAMES
//   MONKEY_REPLAY   a file of acts to repeat, up to a picture "end.png"
class Monkeys : public GameNotStarted, public testing::WithParamInterface<uint32_t> {
  protected:
    const std::string m_Folder = Setting("MONKEY_FOLDER");
    // With a folder, the test's parameter is ignored. The detour over a 64-bit number keeps seeds
    // above the range of int intact.
    const uint32_t m_Seed =
        m_Folder.empty() ? GetParam() : static_cast<uint32_t>(std::atoll(Setting("MONKEY_SEED").c_str()));
    // Without MONKEY_FRAMES this is 0, so Play goes straight to its way home.
    const int m_NumFrames = m_Folder.empty() ? 1500 : std::atoi(Setting("MONKEY_FRAMES").c_str());

    void SetUp() override {
        engine::SetLogPrinted(false);
        Utils::SeedRandomIndex(static_cast<int>(m_Seed));
        if (!m_Folder.empty()) {
            // Has to come before PersistentPath below, so that the levels are looked for in this
            // player's folder.
            engine::SetPersistentFolder(m_Folder + "/player");
            m_Acts.open(m_Folder + "/acts");
            m_Monkey.LoadMemory(MemoryFile());
        }
        const std::string levels = engine::PersistentPath(SandboxLayout::SAVE_DIRECTORY);
        const bool isKnown = engine::FolderExists(levels);
        // Seeds 15 to 19 are new players, then 35 to 39. A block of five holds each remainder of
        // five once, so there are new players in both editions.
        const bool isNew = m_Seed / 5 % 4 == 3;  // every fourth player
        // Levels left by an earlier visit are kept, so neither preparation runs again for a known
        // player.
        if (!isKnown && !isNew) Prepare(levels);
        Boot();
        if (!isKnown && !isNew) PassMostLevels();
        if (!IsOnline()) return;
        m_Online.emplace(m_Seed);
        m_Checker.m_IsOnline = true;
        // Serve comes first, so that HasReply sees what this frame's replies have changed. An act
        // may take many frames, and |= keeps a reply that any of them had.
        m_Player.m_AfterFrame = [this] {
            m_Online->Serve();
            m_Checker.m_HasReply |= OnlineEdition::HasReply();
        };
    }

    bool HasFingers() const { return m_Seed % 4 == 3; }
    // Seeds 2 and 7 leave 2 when divided by five and are online, while 1, 3 and 18 leave 1 or 3
    // and are not.
    bool IsOnline() const { return m_Seed % 5 == 0 || m_Seed % 5 == 2; }
    // Each edition has its own memory, as a way learnt online may lead through buttons that the
    // other doesn't show.
    std::string MemoryFile() const { return m_Folder + (IsOnline() ? "/online.memory" : "/offline.memory"); }

    // A returning player has levels of his own.
    static void Prepare(const std::string& levels) {
        WriteProfileOfReturningPlayer();
        ASSERT_TRUE(engine::CreateFolder(levels));
        for (const char* name : {"Everything", "FirstBridge", "5-04"})
            ASSERT_TRUE(engine::CopyFile(engine::ContentPath("Levels/" + std::string(name) + ".layout"),
                                         levels + "/" + name + ".layout"));
    }

    // Passing a level for the first time shows more than later, so every seventh is still to be passed.
    static void PassMostLevels() {
        // The number runs on from the first list into the second. Levels 0, 7, 14 and so on give a
        // remainder of 0 and stay unpassed.
        int number = 0;
        for (const auto* list : {&CampaignWorlds::m_AllLevels, &CampaignWorlds::m_AllChallengeLevels})
            for (const CampaignLevel* level : *list)
                if (number++ % 7)
                    Campaign::m_CampaignProgress.MarkLevelAsCompleted(level->m_Id, CampaignLevelStatus::PASS);
    }

    void Do(const std::string& act) {
        // std::endl flushes each act before it is done, so that after a crash the last line names
        // the act that caused it.
        if (m_Acts.is_open()) m_Acts << act << std::endl;
        // The check needs to know which fingers were down before the act, so this can't move below
        // Do.
        if (HasFingers()) m_Gestures.Begin(act, m_Player.HasFingersDown());
        m_Player.Do(act);
        if (HasFingers()) CheckGesture();
        // Short tests don't judge the time.
        m_Checker.Check(act, m_Folder.empty() ? 0.0 : m_Player.SlowestFrame());
        if (m_Monkey.IsAtHome()) m_Checker.CheckMainMenu();
        ReportFindings(act);
    }

    // A finding goes through the checker, so that ReportFindings picks it up with the others of
    // this act.
    void CheckGesture() {
        const std::string finding = m_Gestures.End(m_Player.HasFingersDown());
        if (!finding.empty()) m_Checker.Report(finding);
    }

    // ADD_FAILURE doesn't end the test, so the monkey plays on, and m_Findings keeps the text for
    // the report.
    void ReportFindings(const std::string& act) {
        for (const std::string& finding : m_Checker.TakeFindings()) {
            m_Findings.push_back(finding);
            ADD_FAILURE() << finding << "\nafter '" << act << "' in frame " << m_Player.NumFrames() << ", "
                          << UiQuery::Place();
        }
    }

    // The file must not be the folder's own "acts", which SetUp has already opened for writing and
    // so emptied. A slowest frame of 0.0123 seconds is printed as 12 ms.
    void Repeat(const std::string& file) {
        std::ifstream acts(file);
        for (std::string act; !engine::Window::IsEnding() && std::getline(acts, act);) {
            Do(act);
            std::cout << act << "\t" << std::lround(m_Player.SlowestFrame() * 1000.0) << " ms\t"
                      << UiQuery::Place() << "\n";
        }
        SaveScreenshot(m_Folder + "/end.png");
    }

    // The limit counts frames, not acts, so the last act may run past it. The way home has no such
    // limit and ends at the menu, when the game ends or when the monkey is lost.
    void Play() {
        const auto isOver = [&] { return engine::Window::IsEnding() || m_Monkey.IsLost(); };
        while (m_Player.NumFrames() < m_NumFrames && !isOver()) {
            Do(m_Monkey.NextAct());
            const std::string popUp = UiQuery::PopUp();
            // Counts a pop-up when it appears, not for each act under it. Three acts under the
            // same one count once. After it has closed, m_PopUp is empty and the same text counts
            // again.
            if (std::exchange(m_PopUp, popUp) != popUp && !popUp.empty()) m_PopUps[popUp]++;
            for (const std::string& panel : UiQuery::ShownPanels()) m_Panels[panel]++;
        }
        m_Monkey.GoHome();
        while (m_Monkey.IsGoingHome() && !isOver()) Do(m_Monkey.NextAct());
        if (m_Monkey.IsLost())
            m_Checker.Report("There is no way back to the main menu from " + UiQuery::Place());
    }

    // The game may ask a question first. A stream also has to be stopped, which takes some time.
    void Quit() {
        // These waits go to the player directly, so they are neither written to the acts nor
        // checked.
        engine::Window::Quit();
        m_Player.Do("wait 5 100");
        if (PopUpMessage::IsActive()) {
            EXPECT_EQ(Driver::Click("PopUpMessage/OkButton"), "");
        }
        m_Player.Do("wait 35 100");
        EXPECT_TRUE(engine::Window::IsEnding());
    }

    // Each line has a kind, a count and a name, with tabs between them.
    void WriteReport() {
        std::ofstream report(m_Folder + "/report");
        report << "frames\t" << m_Player.NumFrames() << "\t\n";
        for (const std::string& finding : m_Findings) report << "finding\t1\t" << finding << "\n";
        for (const auto& [place, count] : m_Monkey.Places())
            report << "place\t" << count << "\t" << place << "\n";
        for (const std::string& panel : UiQuery::AllPanels())
            report << "panel\t" << m_Panels[panel] << "\t" << panel << "\n";
        for (const auto& [text, count] : m_PopUps) report << "pop-up\t" << count << "\t" << text << "\n";
        std::map<std::string, int> touched;
        // The lookup alone adds the control with a count of 0, so that the report also names what
        // was never touched.
        for (const std::string& control : UiQuery::AllControls()) touched[control];
        // Drops the place, so that the touches of a widget in different places add up:
        // "BUILD|TopBar/Play" counts for "TopBar/Play". Without a bar, find gives npos, npos + 1
        // is 0, and the whole name stays.
        for (const auto& [name, count] : m_Monkey.Touched())
            touched[name.substr(name.find('|') + 1)] += count;
        for (const auto& [name, count] : touched) report << "widget\t" << count << "\t" << name << "\n";
    }

    // Empty until SetUp fills it, because its constructor needs the booted game.
    std::optional<OnlineEdition> m_Online;
    ActionPlayer m_Player;
    // Members are initialised in the order of their declaration, so m_Folder and m_Seed have to
    // stay above this one.
    Monkey m_Monkey{m_Seed, HasFingers()};
    GestureCheck m_Gestures;
    InvariantChecker m_Checker;
    std::ofstream m_Acts;
    std::map<std::string, int> m_Panels, m_PopUps;
    std::string m_PopUp;
    std::vector<std::string> m_Findings;
};

// Seeds 1 and 2 have a mouse, 3 and 7 have fingers. 2 and 7 play online. 18 is a new player.
INSTANTIATE_TEST_SUITE_P(Seeds, Monkeys, testing::Values(1u, 2u, 3u, 7u, 18u));

TEST_P(Monkeys, BreakNothing) {
    // A replay ends here, without the check of the saves, the report or Quit.
    if (const std::string acts = Setting("MONKEY_REPLAY"); !acts.empty()) return Repeat(acts);
    Play();
    m_Checker.CheckSaves();
    ReportFindings("the end");
    if (!m_Folder.empty()) {
        WriteReport();
        m_Monkey.SaveMemory(MemoryFile());
    }
    // Comes last, because the report still asks the living interface for its panels and controls.
    Quit();
}

}  // namespace
