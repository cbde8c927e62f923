/*
 * Plays scripted sessions of the game and reports the longest frame of each named action. Without
 * an argument, main starts this program again for each session, three times, reads the printed
 * lines back and merges them by name; with one, Measure plays that session in a temporary player's
 * folder. In both roles the results gather in actions: Do appends to it in a session, main fills
 * it with the merged ones. A session boots first, then calls Do through helpers such as Click and
 * PlayLevel, and prints at its end.
 */
#include <malloc.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "bench/NullDevice.h"
#include "bench/Sessions.h"
#include "bench/game/LargeBridge.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "dev/LevelViewer.h"
#include "engine/core/Log.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Sound.h"
#include "engine/ui/controls/DropDown.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "game/build/GameStateBuild.h"
#include "level/Sandbox.h"
#include "level/editor/SandboxUndo.h"
#include "level/themes/Theme.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "sim/GameStateSim.h"
#include "ui/GameUI.h"
#include "ui/build/dialogs/Panel_LoadBridge.h"
#include "ui/build/dialogs/Panel_SaveBridge.h"
#include "ui/build/help/Panel_Tip.h"
#include "ui/build/help/Tips.h"
#include "ui/menus/achievements/Panel_Achievements.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/menus/main/Panel_Credits.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/menus/pause/Panel_PauseMenu.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/settings/Panel_Settings.h"

// The longest frame of everything that a player does, as what the game's own thread computes: whatever else
// runs on the machine doesn't count. Each frame is drawn, on a graphics device that takes all calls and draws
// nothing. What is there for the first time takes longest, so each session is a process of its own: this
// program once more, with the session's name. Three equal runs are compared, and the best one counts for each
// action.

using engine::KeyCode;
using engine::SceneObject;
namespace Driver = engine::Driver;

namespace {

constexpr int Runs = 3;
constexpr const char* StartName = "the start";  // may take what it needs

struct Action {
    std::string name;
    double milliseconds = 0.0;
    bool hasLargeBridge = false;
};

std::vector<Action> actions;  // in the order in which they are done, each with its longest frame
// Do copies this into each action it adds, so PlayWithLargeBridge sets it around its own actions
// to have them counted apart.
bool hasLargeBridge = false;
bool isVerbose = std::getenv("WATCH") != nullptr;  // tells of each late frame when it comes

// The frame in which a player does something, and those after it in which that takes its course.
void Do(const std::string& name, int framesAfter, const std::function<void()>& act) {
    // Adds an entry even if the name was used before; BestOfRuns matches entries by position, and
    // main merges the names later.
    actions.push_back({name, 0.0, hasLargeBridge});
    // Points into the vector, so act must not call Do itself: another push_back could move the
    // entries.
    double& longest = actions.back().milliseconds;
    for (int frame = 0; frame <= framesAfter; frame++) {
        const double start = CpuMilliseconds();
        // Inside the timed part, so the action's own work counts for its first frame.
        if (frame == 0) act();
        Driver::RunFrames();
        const double took = CpuMilliseconds() - start;
        longest = std::max(longest, took);
        if (isVerbose && took > 4.0)
            std::fprintf(stderr, "%6.1f ms, frame %d: %s\n", took, frame, name.c_str());
    }
}

// Moving over the widget is not timed. The press gets one frame and the release framesAfter + 1,
// as two entries with the same name. A widget that can't be reached ends the session, and the
// failed exit status makes OutputOf end the parent too.
void Click(const std::string& name, const std::string& widget, int framesAfter = 60) {
    if (const std::string why = Driver::MoveOver(widget); !why.empty()) {
        std::fprintf(stderr, "%s: %s\n", name.c_str(), why.c_str());
        std::exit(EXIT_FAILURE);
    }
    Do(name, 0, [] { engine::Input::ReportKey(engine::Input::MouseKey(0), true); });
    Do(name, framesAfter, [] { engine::Input::ReportKey(engine::Input::MouseKey(0), false); });
}

void PressKey(const std::string& name, KeyCode key, int framesAfter = 5) {
    Do(name, 0, [=] { engine::Input::ReportKey(key, true); });
    Do(name, framesAfter, [=] { engine::Input::ReportKey(key, false); });
}

void ReturnToMenu() {
    Do("return to the menu", 60, [] { GameStateManager::SwitchToState(GameState::MAIN_MENU); });
}

void LookAround() {
    const GameUI& ui = *GameUI::m_Instance;
    Click("the campaign's list", "MainMenuNew/CampaignButton");
    // Do runs its function before it returns, so the loop's variables can be captured by
    // reference.
    for (const CampaignWorld& world : CampaignWorlds::Instance().m_Worlds)
        for (const CampaignLevel& level : world.m_Levels)
            Do("a level in the list", 2, [&] { ui.m_Campaign->SelectLevel(level.m_Id); });
    Do("the achievements", 30, [&] { ui.m_Achievements->Open(); });
    Do("the achievements", 5, [&] { ui.m_Achievements->Object().SetActive(false); });
    ui.m_Campaign->Object().SetActive(false);
    Do("the credits", 30, [&] { ui.m_Credits->Open(); });
    Do("the credits", 5, [&] { ui.m_Credits->Object().SetActive(false); });
    Do("the settings", 30, [&] { ui.m_Settings->Open(); });
    for (const char* tab : {"AudioTab", "ControlsTab", "OtherTab", "CreditsTab"})
        Click("another tab of the settings", std::string("Settings/") + tab, 10);
    for (const Language language : {Language::FRENCH, Language::SPANISH, Language::GERMAN, Language::JAPANESE,
                                    Language::KOREAN, Language::CHINESE_SIMPLIFIED, Language::ITALIAN,
                                    Language::TURKISH, Language::RUSSIAN, Language::PORTUGUESE})
        Do("another language", 20, [=] {
            Localize::SwitchToLanguage(language);
            GameUI::OnLanguageChanged();
        });
    Do("the settings", 5, [&] { ui.m_Settings->Object().SetActive(false); });
}

void OpenWindows() {
    const GameUI& ui = *GameUI::m_Instance;
    const std::string name = "1-06";
    LevelViewer::Open(name, LevelViewer::Find(name), true);
    for (engine::SceneObject* window :
         {&ui.m_PauseMenu->Object(), &ui.m_SaveBridge->Object(), &ui.m_LoadBridge->Object()}) {
        Do("a window in a level", 20, [=] { window->SetActive(true); });
        Do("a window in a level", 5, [=] { window->SetActive(false); });
    }
    Do("save a bridge", 20, [] { BridgeSaveSlots::SaveReserved("1-06", ReservedSlot::AUTOSAVE); });
}

// One level from loading to the tip: load, place the bridge stored for it, run it, show the
// result, go back to building. Open windows are closed between the steps, outside the timing.
void PlayLevel(const CampaignLevel& level) {
    const auto load = [&] {
        GameManager::LeaveLevel();
        Campaign::LoadLevel(&level);
        GameManager::SetGameMode(GameMode::CAMPAIGN);
        GameStateManager::SwitchToState(GameState::BUILD);
    };
    Do("open a level", 60, load);
    GameUI::CloseAllWindows();
    // The name without folder and extension, by which LevelViewer finds the layout. If there is
    // none, the level is run without a bridge being loaded here.
    const std::string name = std::filesystem::path(level.m_Filename).stem();
    if (const LevelViewer::Layout layout = LevelViewer::Find(name)) Bridge::ClearAndLoad(layout->m_Bridge);
    Driver::RunFrames(2);
    Do("start a run", 60, [] { GameStateManager::SwitchToState(GameState::SIM); });
    const auto isOver = [] { return GameStateSim::m_LevelPassed || GameStateSim::m_LevelFailed; };
    // Up to 60 pieces of 60 frames, so at most 3600 frames. The end of a run is noticed between
    // two pieces.
    for (int i = 0; i < 60 && !isOver(); i++) Do("a run", 59, [] {});
    Do("the result", 200, [] {});
    GameUI::CloseAllWindows();
    Do("come back from a run", 60, [] { GameStateManager::SwitchToState(GameState::BUILD); });
    GameUI::CloseAllWindows();
    Do("a tip", 20, [&] { Tips::OpenManually(&level); });
    GameUI::CloseAllWindows();
}

void PlayWorld(size_t number) {
    const CampaignWorld& world = CampaignWorlds::Instance().m_Worlds[number];
    for (const auto* levels : {&world.m_Levels, &world.m_ChallengeLevels})
        for (const CampaignLevel& level : *levels) PlayLevel(level);
    ReturnToMenu();
}

// Each world again, after all others.
void ReturnToWorlds() {
    for (int round = 0; round < 2; round++) {
        for (const CampaignWorld& world : CampaignWorlds::Instance().m_Worlds) {
            PlayLevel(world.m_Levels.front());
            ReturnToMenu();
        }
    }
}

void ReadTips() {
    Panel_Tip& panel = *GameUI::m_Instance->m_Tip;
    // Needs at least one tip. The panel is opened outside the timing; the loop then ends at the
    // first index for which GetTipAt returns null.
    panel.Open(*Tips::GetTipAt(0));
    for (int i = 0; const Tip* tip = Tips::GetTipAt(i); i++) Do("a tip", 2, [&] { panel.ApplyTip(*tip); });
    panel.Close();
    Driver::RunFrames(30);
}

constexpr KeyCode Undo = engine::LetterKey('Z'), Redo = engine::LetterKey('Y');

void Edit() {
    for (const auto* theme : {"PineMountains", "Western", "Savanna", "Volcano", "ZenGardens", "Steampunk"}) {
        const auto begin = [&] {
            GameManager::LeaveLevel();
            GameManager::SetGameMode(GameMode::SANDBOX);
            Sandbox::StartNewSandbox(theme);
            GameStateManager::SwitchToState(GameState::SANDBOX);
        };
        Do("a new level in the editor", 60, begin);
        GameUI::CloseAllWindows();
        // Two clicks for each tray, so that what the first one opens is closed again before the
        // next tray.
        for (const char* tray :
             {"SandboxCreateVehicles", "SandboxCreateObjects", "SandboxResources", "SandboxSettings"})
            for (int i = 0; i < 2; i++)
                Click(std::string("the editor's tray ") + tray, std::string("TopBar/") + tray + "Button", 30);
        Click("the editor's tray SandboxSettings", "TopBar/SandboxSettingsButton", 30);
        engine::DropDown& themes = *GameUI::m_Instance->m_SandboxSettings->m_ThemeDropdown;
        // Takes the next theme and wraps at the end: with six of them, index 5 goes to (5 + 1) % 6
        // = 0. The two checks below tell whether the change and its undo had an effect; they print
        // a message but don't stop the session.
        Do("another theme in the editor", 30,
           [&] { themes.SetValue((themes.Value() + 1) % static_cast<int>(themes.Options().size())); });
        if (Theme::Stub().m_ThemeName == theme) std::fprintf(stderr, "%s stayed\n", theme);
        Click("the editor's tray SandboxSettings", "TopBar/SandboxSettingsButton", 30);
        PressKey("undo that", Undo, 30);
        if (Theme::Stub().m_ThemeName != theme) std::fprintf(stderr, "%s isn't back\n", theme);
        PressKey("redo that", Redo, 30);
        Do("build in the edited level", 30, [] { GameStateManager::SwitchToState(GameState::BUILD); });
    }
    Sandbox::DiscardUnsavedChanges();
}

// A player's own level with some 300 objects, which is far more than those that ship with the game.
void EditLargeLevel() {
    // A copy, so that the layout that Find returned stays as it is.
    auto level = std::make_shared<SandboxLayoutData>(*LevelViewer::Find("Everything"));
    // Adds 74 copies of the first object, the i-th moved by 0.5 * i, so from 0.5 to 37. The list
    // must not be empty. The object is copied first, since push_back may move the list's storage.
    const auto repeat = [](auto& objects) {
        const auto one = objects.front();
        for (int i = 1; i < 75; i++) {
            objects.push_back(one);
            objects.back().m_Pos.x += 0.5f * static_cast<float>(i);
        }
    };
    repeat(level->m_Rocks);
    repeat(level->m_SupportPillars);
    repeat(level->m_CustomShapes);
    repeat(level->m_FlyingObjects);
    LevelViewer::Open("Everything", level, false);
    LevelViewer::GoTo(GameState::SANDBOX);
    for (int i = 0; i < 20; i++)
        Do("point at things in a large level", 0, [i] {
            engine::Input::ReportPointer({500.0f + 10.0f * static_cast<float>(i), 300.0f});
        });
    Do("build in a large level", 30, [] { GameStateManager::SwitchToState(GameState::BUILD); });
    Do("edit a large level again", 30, [] { GameStateManager::SwitchToState(GameState::SANDBOX); });
}

// The bridge goes along with its anchors. Before the player undoes or redoes that, he builds one more piece.
void MoveItsAnchors() {
    // Builds one piece upwards from the joint closest to a point high above x, so at the top of
    // the bridge. It switches to building and back, so the bridge changes between two steps of the
    // editor.
    const auto buildPiece = [](float x) {
        LevelViewer::GoTo(GameState::BUILD);
        const engine::Vector2 top = BridgeJoints::FindClosestJoint({x, 100.0f})->Position().XY();
        LargeBridge::AddEdge(top, top + engine::Vector2(0.0f, 1.0f), BridgeMaterialType::WOOD);
        LevelViewer::GoTo(GameState::SANDBOX);
    };
    LevelViewer::GoTo(GameState::SANDBOX);
    Do("move its anchors", 5, [] {
        for (const BridgeJoint* joint : BridgeJoints::m_Joints)
            if (joint->m_IsAnchor)
                joint->GetTransform().SetPosition(joint->Position() + engine::Vector3(0.0f, 1.0f));
        // After the loop, so that the moved anchors are what is recorded and can be undone.
        SandboxUndo::SnapShotIfChanged();
    });
    buildPiece(0.0f);
    PressKey("undo the move in the editor", Undo);
    if (!SandboxUndo::CanRedo()) std::fprintf(stderr, "The anchors haven't moved back\n");
    buildPiece(LargeBridge::Gap);
    PressKey("redo the move in the editor", Redo);
    LevelViewer::GoTo(GameState::BUILD);
}

// Without its steel, the bridge falls down.
void BreakIt() {
    for (BridgeEdge* edge : BridgeEdges::m_Edges)
        if (edge->GetMaterialType() == BridgeMaterialType::STEEL) edge->ForceDisable();
    Do("a run in which it breaks", 300, [] { GameStateManager::SwitchToState(GameState::SIM); });
    Do("come back from its debris", 90, [] { GameStateManager::SwitchToState(GameState::BUILD); });
}

void PlayWithLargeBridge() {
    const auto shipped = LevelViewer::Find(LargeBridge::LevelName);
    auto level = std::make_shared<SandboxLayoutData>(*shipped);
    level->m_Budget = {};  // all materials
    LevelViewer::Open(LargeBridge::LevelName, level, false);
    hasLargeBridge = true;
    LargeBridge::Build({26, 6});
    Driver::RunFrames(60);
    for (int i = 0; i < 2; i++) {
        Do("start a run of it", 200, [] { GameStateManager::SwitchToState(GameState::SIM); });
        Do("come back from it", 90, [] { GameStateManager::SwitchToState(GameState::BUILD); });
    }
    Do("select it", 5, [] { BridgeSelectionSet::SelectAllInRect({-50.0f, -50.0f, 150.0f, 150.0f}, false); });
    Do("copy it", 5, [] { BridgeSelectionSet::CopySelectionSet(); });
    Do("copy it", 5, [] { BridgeSelectionSet::CancelSelection(); });
    for (int i = 0; i < 20; i++)
        Do("move its copy", 0, [i] {
            ClipboardManager::ShiftContainerPosition({0.1f * static_cast<float>(i % 5), 0.4f});
        });
    Do("paste it", 5, [] { ClipboardManager::Paste(); });
    const int pasted = BridgeEdges::GetNumActiveEdges();
    PressKey("let go of the copy", KeyCode::Escape);
    PressKey("undo the paste", Undo);
    PressKey("redo the paste", Redo);
    // After one undo and one redo, the number of edges has to be what it was right after the
    // paste. The lower limit catches a paste that added too little, as the bridge alone has about
    // 500.
    if (BridgeEdges::GetNumActiveEdges() != pasted || pasted < 900)
        std::fprintf(stderr, "%d pieces were pasted\n", pasted);
    // Takes the copy away again, so the cut and what follows work on the single bridge.
    PressKey("undo the paste", Undo);
    Do("cut it", 5, [] {
        BridgeSelectionSet::SelectAllInRect({-50.0f, -50.0f, 150.0f, 150.0f}, false);
        BridgeSelectionSet::CutSelectionSet();
    });
    PressKey("let go of the copy", KeyCode::Escape);
    PressKey("undo the cut", Undo);
    MoveItsAnchors();
    BreakIt();
    Click("tear it down", "TopBar/TrashButton", 20);
    Click("tear it down", "PopUpMessage/OkButton", 20);
    hasLargeBridge = false;
}

double MegabytesInUse() {
    // The bytes in use on the heap plus those of large blocks that malloc maps separately, which
    // the first number leaves out. mallinfo2 counts in size_t, so large heaps don't overflow.
    const struct mallinfo2 info = mallinfo2();
    return static_cast<double>(info.uordblks + info.hblkhd) / 1e6;
}

struct Session {
    const char* name;
    void (*play)();
};
// The names are the arguments with which main starts this program, so they must differ from each
// other and from "memory", which Measure handles apart.
constexpr Session Sessions[] = {
    {"menu", LookAround},
    {"windows", OpenWindows},
    {"world1", [] { PlayWorld(0); }},
    {"world2", [] { PlayWorld(1); }},
    {"world3", [] { PlayWorld(2); }},
    {"world4", [] { PlayWorld(3); }},
    {"world5", [] { PlayWorld(4); }},
    {"world6", [] { PlayWorld(5); }},
    {"worlds", ReturnToWorlds},
    {"tips", ReadTips},
    {"editor", Edit},
    {"crowd", EditLargeLevel},
    {"large", PlayWithLargeBridge},
};

void Play(const Session& session) {
    // Before the boot, so that the device is chosen before the game draws.
    if (!AttachToNullDevice()) std::exit(EXIT_FAILURE);
    const auto boot = [] {
        if (!LevelViewer::Boot()) std::exit(EXIT_FAILURE);
    };
    Do(StartName, 60, boot);
    session.play();
    // One line for each action, such as 1, 12.345 and cut it, separated by tabs. ActionsOf reads
    // it by position, so the two have to change together.
    for (const Action& action : actions)
        std::printf("%d\t%.3f\t%s\n", action.hasLargeBridge, action.milliseconds, action.name.c_str());
}

// Over all levels, twice, without a graphics device.
void MeasureMemory() {
    if (!LevelViewer::Boot()) std::exit(EXIT_FAILURE);
    double max = 0.0;
    // The second round shows what stays behind: memory that isn't given back raises the maximum.
    for (int round = 0; round < 2; round++)
        for (const auto* levels : {&CampaignWorlds::m_AllLevels, &CampaignWorlds::m_AllChallengeLevels})
            for (const CampaignLevel* level : *levels) {
                const std::string name = std::filesystem::path(level->m_Filename).stem();
                LevelViewer::Open(name, LevelViewer::Find(name), true);
                LevelViewer::GoTo(GameState::SIM);
                Driver::RunSeconds(1.0);
                LevelViewer::GoTo(GameState::BUILD);
                // Emptied for each level, or they would grow and count as the game's memory.
                engine::TakeLog();  // both lists are kept for who reads them
                engine::Sound::TakePlayed();
                max = std::max(max, MegabytesInUse());
                if (isVerbose) std::fprintf(stderr, "%s %.1f MB\n", name.c_str(), MegabytesInUse());
            }
    std::printf("%.1f\n", max);
}

void Measure(const std::string& what) {
    // Has to live until the session is over, as its destructor deletes the folder.
    const PlayersFolder folder;
    for (const Session& session : Sessions)
        if (what == session.name) Play(session);
    if (what == "memory") MeasureMemory();
}

std::vector<Action> ActionsOf(const Session& session) {
    std::vector<Action> done;
    // The flag is one digit, so the time starts at index 2 and atof stops at the tab after it; the
    // name is what follows the last tab. Names must have no tabs, and a line has to fit into the
    // 500 characters that OutputOf reads at once.
    for (const std::string& line : OutputOf(session.name))
        done.push_back({line.substr(line.rfind('\t') + 1), std::atof(line.c_str() + 2), line[0] == '1'});
    return done;
}

std::vector<Action> BestOfRuns(const Session& session) {
    // Runs are matched by position, so they have to do the same actions in the same order; at()
    // throws if a later run has fewer. Times of 9, 7 and 8 ms count as 7, as disturbances only add
    // time.
    std::vector<Action> best = ActionsOf(session);
    for (int run = 1; run < Runs; run++) {
        const std::vector<Action> again = ActionsOf(session);
        for (size_t i = 0; i < best.size(); i++)
            best[i].milliseconds = std::min(best[i].milliseconds, again.at(i).milliseconds);
    }
    return best;
}

}  // namespace

int main(int argc, char** argv) {
    // Zero keeps a value that is already set. The sessions inherit it.
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    if (argc > 1) {
        Measure(argv[1]);
        return EXIT_SUCCESS;
    }
    for (const Session& session : Sessions) {
        for (const Action& action : BestOfRuns(session)) {
            // Here the longest time counts, unlike between runs: if an action took 5 ms in one
            // session and 8 ms in another, 8 is shown. The first entry decides the place in the
            // list and hasLargeBridge.
            const auto known = std::ranges::find(actions, action.name, &Action::name);
            if (known == actions.end())
                actions.push_back(action);
            else
                known->milliseconds = std::max(known->milliseconds, action.milliseconds);
        }
    }
    std::printf("\nThe longest frame\n");
    double longest = 0.0, withLargeBridge = 0.0;
    for (const Action& action : actions) {
        std::printf("%-40s %6.1f ms\n", action.name.c_str(), action.milliseconds);
        double& max = action.hasLargeBridge ? withLargeBridge : longest;
        // The start is listed above but left out of both maxima.
        if (action.name != StartName) max = std::max(max, action.milliseconds);
    }
    // Starts one more process for the memory, which prints a single line.
    std::printf("Longest frame: %.1f ms, with 500 pieces %.1f ms; memory %.0f MB\n", longest, withLargeBridge,
                std::atof(OutputOf("memory").front().c_str()));
    return EXIT_SUCCESS;
}
