/*
 * Judges the game after each act by its log, windows and state, and at longer intervals by the
 * positions in its scenes and the saved files. Much of this is comparison: a fresh snapshot
 * replaces the one from the last call, so Check has to run once after each act, or a change is
 * blamed on the wrong one. CheckWindows must come before CheckGameState, which clears the reply
 * flag that both read. Findings pass through Report, which drops repeats, and wait until
 * TakeFindings fetches them. CheckMainMenu and CheckSaves are left to the caller.
 */
#include "tests/monkey/InvariantChecker.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <ranges>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/GameToolMode.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/platform/Input.h"
#include "engine/scene/Scene.h"
#include "engine/text/Texts.h"
#include "engine/ui/Animator.h"
#include "foundation/GameStateManager.h"
#include "foundation/utils/Utils.h"
#include "progress/Profile.h"
#include "saves/SandboxLayout.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "tests/monkey/UiQuery.h"
#include "ui/GameUI.h"
#include "ui/menus/ActivePanels.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/sandbox/events/CollapsePanel.h"
#include "ui/sandbox/events/Panel_EventEditor.h"
#include "view/audio/AudioMixerManager.h"

using namespace engine;

namespace {

constexpr int ActsBetweenLongChecks = 25;
constexpr double MaxFrameSeconds = 5.0;  // the checked build is slow

// Warnings that are explained by what the player has done.
constexpr const char* Explained[] = {"very high; clamping", "Use cin_start and cin_end",
                                     "Could not find HydraulicsPhase", "No file can be called '.'",
                                     "No file can be called '..'"};

// A panel that is closing no longer counts as open, though it is still in the list. One without an
// animator, in its parents or below, is open as long as it exists.
bool IsOpen(const Ref<SceneObject>& panel) {
    if (!panel) return false;
    const Animator* animator = panel->GetInParents<Animator>();
    if (!animator) animator = panel->GetBelow<Animator>();
    return !animator || !animator->IsClosing();
}

// The front is at the end of the list, so the search runs backwards and skips panels that are
// closing. Empty if none is open.
std::string FrontPanel() {
    const auto panels = std::views::reverse(ActivePanels::m_Panels);
    const auto front = std::ranges::find_if(panels, IsOpen);
    return front == panels.end() ? "" : (*front)->name;
}

// The tabs of a window are panels, too, and are left out.
std::vector<Ref<SceneObject>> OpenWindows() {
    std::vector<Ref<SceneObject>> windows;
    for (const Ref<SceneObject>& window : ActivePanels::m_Panels) {
        if (!IsOpen(window)) continue;
        // Looks only at the windows kept so far, so a tab is left out if its window comes earlier
        // in the list.
        const auto containsIt = [&](const SceneObject* outer) { return window->IsBelow(*outer); };
        if (std::ranges::none_of(windows, containsIt)) windows.push_back(window);
    }
    return windows;
}

// Gets the windows of the act before, so some of them may have been destroyed since.
std::string NamesOf(const std::vector<Ref<SceneObject>>& windows) {
    std::string names;
    for (const Ref<SceneObject>& window : windows)
        names += (window ? window->name : "one that is gone") + " ";
    return names;
}

// The files that the player has saved. Those that the game saves by itself may also be deleted by it.
std::vector<std::string> Saves() {
    std::vector<std::string> files = ListFilesRecursive(PersistentPath(""));
    const std::vector<std::string> unsaved = Texts::GetInAllLanguages("UI_UNSAVED_LEVEL");
    std::erase_if(files, [&](const std::string& file) {
        const bool isSave = file.ends_with(".slot") || file.ends_with(".layout");
        const auto isNamedLike = [&](const std::string& text) {
            // The text is cut down to its fixed part: "Draft {0}" would become "Draft " and match
            // wherever that stands in the path.
            return file.find(Utils::ReplaceAll(text, "{0}", "")) != std::string::npos;
        };
        // Without a slash, rfind gives npos, and adding 1 wraps to 0, so the whole name is tested.
        return !isSave || std::ranges::any_of(unsaved, isNamedLike) ||
               BridgeSaveSlots::IsReservedFilename(file.substr(file.rfind('/') + 1));
    });
    return files;
}

// Adding the coordinates is enough, as one NaN or infinity spoils the sum. The path grows on the
// way back up: "Joint" becomes "Arm/Joint", then "Root/Arm/Joint". It is written only on failure.
bool IsFinite(const SceneObject& object, std::string& path) {
    const Vector3 position = object.transform.Position();
    if (!std::isfinite(position.x + position.y + position.z)) {
        path = object.name;
        return false;
    }
    for (const SceneObject* child : object.Children())
        if (!IsFinite(*child, path)) {
            path = object.name + "/" + path;
            return false;
        }
    return true;
}

}  // namespace

// Findings that differ only in their numbers count as the same.
void InvariantChecker::Report(const std::string& finding) {
    std::string kind = finding;
    // Takes unsigned char, as isdigit is undefined for the negative values that bytes of UTF-8 can
    // have. "A frame took 6.100000 s" becomes "A frame took . s", so a later 7.250000 s is
    // dropped.
    std::erase_if(kind, [](unsigned char letter) { return std::isdigit(letter); });
    if (m_Known.insert(kind).second) m_Findings.push_back(finding);
}

// Leaves m_Known as it is, so what was taken once isn't reported again.
std::vector<std::string> InvariantChecker::TakeFindings() {
    return std::exchange(m_Findings, {});
}

void InvariantChecker::Check(const std::string& act, double slowestFrame) {
    CheckLog();
    CheckWindows(act);
    CheckGameState(act);
    if (slowestFrame > MaxFrameSeconds) Report("A frame took " + std::to_string(slowestFrame) + " s");
    // Gathered over all acts between two long checks: a question at act 3 still explains a file
    // that is missing at act 25.
    m_WasAsked |= PopUpMessage::IsActive();
    if (++m_NumActs % ActsBetweenLongChecks) return;
    CheckPositions();
    CheckForLostSaves();
}

void InvariantChecker::CheckLog() {
    for (const LogLine& line : TakeLog()) {
        const auto explains = [&](const char* text) { return line.text.find(text) != std::string::npos; };
        if (line.level == LogLevel::Error) Report("Error: " + line.text);
        // The question is lost, as another one was open.
        const bool isLostQuestion = line.text.starts_with("Tried to display");
        // Online, only a lost question counts among the warnings. Errors are reported in any case,
        // even if their text is among the explained ones.
        if (line.level == LogLevel::Warning && (!m_IsOnline || isLostQuestion) &&
            std::ranges::none_of(Explained, explains))
            Report("Warning: " + line.text);
    }
}

// Only the window in front may take the keys.
void InvariantChecker::CheckWindows(const std::string& act) {
    for (const Ref<SceneObject>& window : ActivePanels::m_Panels)
        if (!window || !window->IsActiveInTree())
            Report("A window that is gone keeps the keyboard: " + (window ? window->name : "destroyed"));
    // Counts acts in a row without any window in the main menu, so a menu that is just opening
    // isn't reported. Any other place starts the count again.
    m_NumEmptyMenus = UiQuery::Place() == "MAIN_MENU" ? m_NumEmptyMenus + 1 : 0;
    if (m_NumEmptyMenus == 15) Report("The main menu is gone");
    const std::vector<Ref<SceneObject>> before = std::exchange(m_Windows, OpenWindows());
    const GameState state = GameStateManager::GetState();
    // Taken before the test below, where || would skip it after a change of state and leave the
    // flag set for the next act.
    const bool isNewLevel = std::exchange(m_IsNewLevel, false);
    // The end of a run closes all of its windows, and so does a new level.
    if (std::exchange(m_State, state) != state || isNewLevel) return;
    // The blank at the end keeps out keys whose numbers merely begin with the same digits.
    const std::string escape = "key " + std::to_string(static_cast<int>(KeyCode::Escape)) + " ";
    // Going from three windows to two is fine, from three to one is reported.
    if (act.starts_with(escape) && !m_HasReply && m_Windows.size() + 1 < before.size())
        Report("One stroke of Escape closed two windows, the last of " + NamesOf(before));
}

// Text that is written into a field must not also play the game. Some changes have another cause: a window
// that was closing is gone, perhaps with the field, and the run goes on; the timelines have risen, and a
// panel has closed for them; or a reply has opened a window.
void InvariantChecker::CheckGameState(const std::string& act) {
    const bool isChanging = !std::ranges::all_of(ActivePanels::m_Panels, IsOpen) ||
                            GameUI::m_Instance->m_EventEditor->m_CollapsePanel->IsMoving();
    // Has to be read before the next two lines overwrite both flags. A change that was under way
    // after the last act may have ended during this one.
    const bool isExcused = m_HasReply || m_WasChanging;
    m_HasReply = false;
    m_WasChanging = isChanging;
    std::string game = NameOf(GameStateManager::GetState()) + " " + FrontPanel();
    for (const int part : {static_cast<int>(GameToolMode::GetMode()), Bridge::m_SimulationSpeedIndex,
                           BridgeJoints::GetNumActiveNonAnchorJoints(), Profile::m_GridEnabled ? 1 : 0,
                           static_cast<int>(Time::Scale() * 100.0f)})
        game += " " + std::to_string(part);
    // Exchanged after every act, not just after writing, so that a write is compared with the
    // moment right before it.
    const std::string before = std::exchange(m_Game, game);
    if (act.starts_with("write ") && game != before && !isExcused)
        Report("Writing played the game: " + before + ", " + game);
}

void InvariantChecker::CheckMainMenu() {
    // Compared exactly, so a scale that is still on its way back to 1 is reported, too.
    if (Time::Scale() != 1.0f) Report("Time is wrong in the main menu");
    if (AudioMixerManager::m_PausedSFX) Report("Sounds are paused in the main menu");
    if (GameUI::m_Instance->m_ScreenDuck->IsActive()) Report("The main menu is dimmed");
}

// Stops at the first bad object. Parents are tested before their children, so the path ends at the
// topmost bad one of its branch.
void InvariantChecker::CheckPositions() {
    std::string path;
    for (const Scene* scene : {&Scene::Current(), &Scene::Persistent()})
        for (const SceneObject* root : scene->Roots())
            if (!IsFinite(*root, path)) return Report("The position isn't a number: " + path);
}

// A saved file may only disappear after a question.
void InvariantChecker::CheckForLostSaves() {
    // Exchanged even if a question excuses the loss, or the same file would be reported next time.
    // The first call has nothing to compare with.
    const std::vector<std::string> before = std::exchange(m_Saves, Saves());
    // A question that is still open is carried over, as its answer may delete a file only after
    // this check.
    if (std::exchange(m_WasAsked, PopUpMessage::IsActive())) return;
    for (const std::string& file : before)
        if (!std::ranges::count(m_Saves, file)) Report("A saved file is gone without a question: " + file);
}

void InvariantChecker::CheckSaves() {
    for (const std::string& file : Saves()) {
        const std::string path = PersistentPath(file);
        const size_t slash = path.rfind('/');
        // Saves() returns just these two kinds, so whatever isn't a slot is a layout.
        const bool isWhole = file.ends_with(".slot") ? BridgeSaveSlots::Load(path).has_value()
                                                     : SandboxLayout::Load(path.substr(0, slash),
                                                                           path.substr(slash + 1)) != nullptr;
        if (!isWhole) Report("A save can't be read: " + file);
    }
    // Loading may have logged errors of its own, and no further act may follow to collect them.
    CheckLog();
}
