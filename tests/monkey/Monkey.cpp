#include "tests/monkey/Monkey.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>
#include <numeric>
#include <sstream>
#include <utility>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Files.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "input/Bindings.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "online/campaigns/CampaignWorkshop.h"
#include "ui/GameUI.h"
#include "ui/menus/ActivePanels.h"
#include "ui/popups/PopUpMessage.h"
#include "view/Cameras.h"

using namespace engine;

namespace {

constexpr int ActsBetweenRoutes = 20;

// What monkeys write into text fields.
constexpr const char* Texts[] = {"",
                                 "1",
                                 "0",
                                 "-5",
                                 "2.5",
                                 "999999999999",
                                 "1e30",
                                 "nan",
                                 "-",
                                 "1-01",
                                 "Creek",
                                 "creek 2",
                                 "../../a",
                                 "a/b",
                                 ".",
                                 "%s%n{0}",
                                 "ß日本語🙂",
                                 "<b>x<",
                                 "  ",
                                 "x\"y'z\\",
                                 "con",
                                 "null",
                                 "AutoSave",
                                 "a very long name that nobody in his right mind would ever give to a bridge "
                                 "or to a level of his own, but "
                                 "which a child that leans on the keyboard reaches soon enough"};

constexpr const char* Sizes[] = {"1280 720",  "1920 1080", "640 360",   "800 600",
                                 "2340 1080", "1024 1366", "3440 1440", "1281 719"};

// Routes to places that chance seldom finds:
// widgets to click, texts to write, and pauses in which the service answers.
const std::string InWorkshop = "Workshop/Window/",
                  InCampaign = InWorkshop + "Body/WorkshopCampaignItemPanel/",
                  InOwnCampaign = InWorkshop + "Body/MyCampaignsTab/WorkshopCampaignCreatePanel/",
                  InPicker = InWorkshop + "PickLevelPanel/Window/";
const std::deque<std::string> ToCampaign = {
    "MainMenuNew/Entries/CommunityButton",
    "wait 30 100",
    InWorkshop + "Header/CampaignTabButton",
    "wait 100 100",
    InWorkshop + "Body/CampaignTab/WorkshopCampaignSlotGrid/Well/Root/Content/CampaignSlot/BodyButton",
    InCampaign + "Footer/DownloadButton",
    "wait 100 100",
    InCampaign + "Footer/PlayButton"};
const std::deque<std::string> ToOwnCampaign = {
    "MainMenuNew/Entries/CommunityButton",
    "wait 30 100",
    InWorkshop + "Header/MyCampaignsTabButton",
    "wait 50 100",
    InWorkshop + "Body/MyCampaignsTab/MyCampaignsParent/CreateButton",
    InOwnCampaign + "Body/Words/InputFields/TitleInputField",
    "write tour",
    InOwnCampaign + "Body/Levels/Tools/AddLevelButton",
    InPicker + "FileLoader/Content/PickRow",
    InPicker + "FileLoader/Content/PickRow",
    InPicker + "FileLoader/Content/PickRow",
    InPicker + "Buttons/OKButton",
    InOwnCampaign + "Footer/SaveButton",
    InOwnCampaign + "Footer/SubmitToWorkshopButton"};
const std::deque<std::string> ToSubmission = {"TopBar/SandboxButtons/SandboxWorkshopButton",
                                              "WorkshopSubmit/Window/Footer/SubmitButton"};

std::string Wait(int frames, int milliseconds) {
    return "wait " + std::to_string(frames) + " " + std::to_string(milliseconds);
}

std::string Key(KeyCode key, KeyCode held = KeyCode::None) {
    return "key " + std::to_string(static_cast<int>(key)) + " " + std::to_string(static_cast<int>(held));
}

bool AsksToExit() {
    return PopUpMessage::IsActive() &&
           Driver::TextOf("PopUpMessage/Message") == Localize::Get("POPUP_EXIT_GAME");
}

Vector2 OnScreen(const Component& thing, Vector2 offset = {}) {
    return Cameras::MainCamera()->WorldToScreen(thing.GetTransform().Position().XY() + offset).XY();
}

// The test itself ends the game.
bool EndsTheGame(const std::string& widget) {
    return widget.starts_with("MainMenuNew/") && widget.find("Exit") != std::string::npos;
}

}  // namespace

bool Monkey::IsAtHome() {
    return UiQuery::Place() == "MAIN_MENU MainMenuNew" && ActivePanels::m_Panels.size() == 1;
}

std::string Monkey::NextAct() {
    if (m_Gesture.empty()) {
        const std::string act = ChooseAct();
        m_Gesture.push_back(m_HasFingers ? WithFingers(act) : act);
        if (m_HasFingers && Chance(25)) HaveAccident();
    }
    const std::string act = m_Gesture.front();
    m_Gesture.pop_front();
    return act;
}

std::string Monkey::WithFingers(const std::string& act) {
    std::istringstream line(act);
    std::string verb, from, to;
    line >> verb >> from >> to;
    const std::string place = " " + from + " " + to;
    if (verb == "click" || verb == "double") return "tap 1" + place;
    if (verb == "drag") {
        line >> from >> to;
        return "swipe 1" + place + " " + from + " " + to;
    }
    if (verb == "wheel") return WithPoint("pinch", AnyPoint()) + (from == "-1" ? " 300 100" : " 100 300");
    const bool isOther = verb == "key" && !FocusedWidget() && act != Key(KeyCode::Escape);
    return isOther ? WithPoint("tap 1", AnyPoint()) : act;
}

// Turns the next gesture into one of the accidents that hands have: splits it into single movements, and puts
// something between them.
void Monkey::HaveAccident() {
    std::istringstream line(m_Gesture.front());
    std::string verb;
    Vector2 from, to;
    int finger = 0;
    line >> verb >> finger >> from.x >> from.y;
    if (verb != "tap" && verb != "swipe" && verb != "pinch") return;
    const Vector2 palm = AnyPoint();
    if (verb == "pinch" || Chance(25)) {  // a thumb holds the phone
        m_Gesture.push_front("wait 16 100");
        m_Gesture.push_front(WithPoint("finger 3", {3.0f, palm.y}));
        return m_Gesture.push_back("lift 3");
    }
    if (!(line >> to.x >> to.y)) to = from + Vector2(5.0f, 3.0f);
    std::deque<std::string> acts;
    for (const float fraction : {0.0f, 0.3f, 0.7f, 1.0f})
        acts.push_back(WithPoint("finger 1", Lerp(from, to, fraction)));
    // Adds the act at a random index from `first` on. Returns the index behind it.
    const auto insertAct = [&](size_t first, const std::string& act) {
        const size_t index = first + m_Random.Below(acts.size() - first + 1);
        acts.insert(acts.begin() + static_cast<std::ptrdiff_t>(index), act);
        return index + 1;
    };
    switch (m_Random.Below(4)) {
        case 0: {  // a palm lies down, rolls and leaves
            const size_t lies = insertAct(0, WithPoint("finger 2", palm));
            insertAct(insertAct(lies, WithPoint("finger 2", palm + Vector2(25.0f, 9.0f))), "lift 2");
            break;
        }
        case 1:  // a call comes in
            insertAct(1, "leave");
            break;
        case 2:  // the finger hesitates
            insertAct(1, "wait 10 100");
            break;
        default: {  // the finger is still down when another one presses a button, which may open a window
            std::vector<UiQuery::Widget> widgets = UiQuery::Widgets();
            Vector2 button = palm;
            ChooseWidget(widgets, button);
            acts.push_back(WithPoint("tap 2", button));
        }
    }
    acts.push_back("lift 1");
    m_Gesture = acts;
}

std::string Monkey::ChooseAct() {
    m_Place = UiQuery::Place();
    const int visits = ++m_Places[m_Place];
    if (m_Plan.empty()) RecordLink();
    if (AsksToExit()) return AnswerExitQuestion();
    if (m_IsGoingHome) return StepHome();
    if (!m_Plan.empty()) {
        const std::string act = m_Plan.front();
        m_Plan.pop_front();
        return act;
    }
    if (const std::string act = FollowRoute(); !act.empty()) return act;
    if (m_Random.Below(ActsBetweenHomes) == 0) GoHome();
    if (m_Random.Below(ActsBetweenRoutes) == 0) ChooseRoute();

    const auto* field = dynamic_cast<const TextField*>(FocusedWidget());
    if (field && Chance(70)) return Write();
    const bool isFree = ActivePanels::None();
    const GameState state = GameStateManager::GetState();
    if (!std::exchange(m_WasInRun, state == GameState::SIM) && m_WasInRun && Chance(50))
        return Wait(150, 100);  // long enough for most runs to end
    if (state == GameState::SIM && Chance(20)) return Wait(10, 100);
    // The end of a campaign has a window of its own.
    const bool isInCampaign = CampaignWorkshop::IsPlayingACampaign();
    if (state == GameState::BUILD && isFree && Chance(isInCampaign ? 40 : 4)) return RunSolvedLevel();
    if (state == GameState::BUILD && isFree && Chance(3)) return SelectBridge();
    if (state == GameState::BUILD && isFree && m_HasFingers && Chance(30)) return Draw();
    if (state == GameState::SANDBOX && isFree && Chance(2)) return Furnish();
    // In this window, every other key would become a new binding.
    if (m_Place.find("PopUpBinding") != std::string::npos && Chance(40)) return Key(KeyCode::Escape);
    // The better the monkey knows a window, the sooner it leaves.
    if (!isFree && Chance(static_cast<size_t>(std::min(visits / 8, 25)))) return Key(KeyCode::Escape);

    const size_t roll = m_Random.Below(100);
    if (roll < 12) return PressRandomKey();
    if (roll < 14) return Resize();
    if (roll < 15) return "leave";
    if (roll < 18) return Wait(5, 100);
    const bool editsItem = m_Place.find("SandboxEdit") != std::string::npos;
    if (isFree && roll < (editsItem ? 25 : 50)) return TouchLevel();
    return TouchWidget();
}

// A line of the file holds a place, or "place|widget", and how often monkeys were there or touched it. Or it
// holds a place, a thing that was touched there, and the place to which that led. Tabs separate these parts.
void Monkey::LoadMemory(const std::string& file) {
    std::ifstream lines(file);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream parts(line);
        std::string name, thing, place;
        std::getline(parts, name, '\t');
        std::getline(parts, thing, '\t');
        if (std::getline(parts, place, '\t'))
            m_Links[name][thing] = place;
        else
            m_Known[name] = std::stoi(thing);
    }
}

void Monkey::SaveMemory(const std::string& file) const {
    std::map<std::string, int> known = m_Known;
    for (const auto* counts : {&m_Places, &m_Touched})
        for (const auto& [name, count] : *counts) known[name] += count;
    std::ostringstream lines;
    for (const auto& [name, count] : known) lines << name << "\t" << count << "\n";
    for (const auto& [from, things] : m_Links)
        for (const auto& [thing, place] : things) lines << from << "\t" << thing << "\t" << place << "\n";
    // Writes all or nothing, as other monkeys may read the file at any time.
    WriteTextFile(file, lines.str());
}

// A weight for choosing this name, which is lower the more often monkeys have chosen it.
float Monkey::PreferRare(const std::string& name, int times) const {
    const auto known = m_Known.find(name);
    const auto count = static_cast<float>(1 + times + (known == m_Known.end() ? 0 : known->second));
    return 1.0f / (count * count);
}

std::string Monkey::AnswerExitQuestion() {
    m_Plan.clear();
    return Key(KeyCode::Escape);
}

// Notes where the last touch has led. That also counts for the game's state without a window, as the bars are
// there in most of its places.
void Monkey::RecordLink() {
    const std::string thing = std::exchange(m_TouchedThing, "");
    if (thing.empty() || m_Place == m_TouchedIn) return;
    m_Links[m_TouchedIn][thing] = m_Links[m_TouchedIn.substr(0, m_TouchedIn.find(' '))][thing] = m_Place;
}

// Chooses a place, mostly one that is seldom visited, and the shortest known route to it.
void Monkey::ChooseRoute() {
    std::map<std::string, std::deque<std::string>> routes{{m_Place, {}}};
    std::vector<std::string> places{m_Place};
    for (size_t i = 0; i < places.size(); i++)
        for (const auto& [thing, place] : m_Links[places[i]]) {
            if (routes.contains(place)) continue;
            routes[place] = routes[places[i]];
            routes[place].push_back(thing);
            places.push_back(place);
        }
    std::vector<float> weights;
    for (const std::string& place : places) weights.push_back(PreferRare(place, m_Places[place]));
    const std::string& place = places[Choose(weights)];
    // Counts as a visit, or a place that was only reached by chance would be tried for ever.
    m_Known[place]++;
    m_Route = routes[place];
}

// Touches the next thing on the route. Things that aren't there are left out: a level may have been
// downloaded before.
std::string Monkey::FollowRoute() {
    while (!m_Route.empty()) {
        const std::string thing = m_Route.front();
        m_Route.pop_front();
        if (thing.starts_with("wait ") || thing.starts_with("write ")) return thing;
        const std::vector<Vector2> points = Find(thing);
        if (points.empty()) continue;
        m_TouchedIn = m_Place;
        m_TouchedThing = thing;
        m_Plan.push_back(Wait(3, 100));
        return WithPoint("click", points[m_Random.Below(points.size())]) + " 0";
    }
    return "";
}

std::vector<Vector2> Monkey::Find(const std::string& thing) {
    std::vector<Vector2> points;
    for (const UiQuery::Widget& widget : UiQuery::Widgets())
        if (widget.name == thing && UiQuery::CanTouch(widget, widget.rect.Center()))
            points.push_back(widget.rect.Center());
    for (const SandboxItem* item : SandboxItems::m_Items)
        if (NameOf(item->m_Type) == thing) points.push_back(OnScreen(*item));
    return points;
}

// One step towards the main menu, as a player would take it: closes what is open, or uses a menu's exit.
std::string Monkey::StepHome() {
    if (IsAtHome()) {
        m_IsGoingHome = false;
        m_StepsHome = 0;
        ChooseRoute();
        if (Chance(35)) m_Route = Chance(70) ? ToCampaign : ToOwnCampaign;
        return Wait(5, 100);
    }
    m_Plan.clear();
    m_Route.clear();
    // Windows need time to open or close.
    // The status window may wait for a reply that comes after many others.
    if (m_StepsHome++ % 2) return Wait(m_Place.ends_with(" Status") ? 50 : 5, 100);
    if (Chance(30)) return Key(KeyCode::Escape);

    constexpr const char* Words[] = {"Cancel", "Close", "Back", "Ok", "OK", "Exit", "No"};
    std::vector<UiQuery::Widget> widgets = UiQuery::Widgets(), exits;
    for (const UiQuery::Widget& widget : widgets) {
        const std::string name = widget.name.substr(widget.name.rfind('/') + 1);
        const auto isIn = [&](const char* word) { return name.find(word) != std::string::npos; };
        if (!UiQuery::CanTouch(widget, widget.rect.Center()) || EndsTheGame(widget.name)) continue;
        if (name == "MainMenu" || (widget.name.starts_with("PopUpMessage/") && name == "OkButton"))
            return WithPoint("click", widget.rect.Center()) + " 0";
        if (std::ranges::any_of(Words, isIn)) exits.push_back(widget);
    }
    if (exits.empty()) return Key(KeyCode::Escape);
    return WithPoint("click", exits[m_Random.Below(exits.size())].rect.Center()) + " 0";
}

// Chooses a widget that can be touched, mostly one that was seldom touched here, and a point on it. Removes
// the widgets that turn out to be covered.
const UiQuery::Widget* Monkey::ChooseWidget(std::vector<UiQuery::Widget>& widgets, Vector2& point) {
    for (int tries = 0; tries < 20 && !widgets.empty(); tries++) {
        std::vector<float> weights;
        for (const UiQuery::Widget& widget : widgets) {
            const std::string name = m_Place + "|" + widget.name;
            const auto touched = m_Touched.find(name);
            const int times = touched == m_Touched.end() ? 0 : touched->second;
            weights.push_back(EndsTheGame(widget.name) ? 0.0f : PreferRare(name, times));
        }
        const size_t chosen = Choose(weights);
        const UiQuery::Widget& widget = widgets[chosen];
        point = widget.rect.Center() +
                Vector2(widget.rect.width * m_Random.Next(), widget.rect.height * m_Random.Next()) * 0.45f;
        if (!EndsTheGame(widget.name) && UiQuery::CanTouch(widget, point)) return &widget;
        widgets.erase(widgets.begin() + static_cast<std::ptrdiff_t>(chosen));
    }
    return nullptr;
}

// A random index. The higher its weight, the more likely it is.
size_t Monkey::Choose(const std::vector<float>& weights) {
    float left = std::accumulate(weights.begin(), weights.end(), 0.0f) * (m_Random.Next() * 0.5f + 0.5f);
    size_t chosen = 0;
    while (chosen + 1 < weights.size() && (left -= weights[chosen]) > 0.0f) chosen++;
    return chosen;
}

std::string Monkey::TouchWidget() {
    std::vector<UiQuery::Widget> widgets = UiQuery::Widgets();
    Vector2 point;
    const UiQuery::Widget* widget = ChooseWidget(widgets, point);
    if (!widget) return ActOn(AnyPoint());
    m_Touched[m_Place + "|" + widget->name]++;
    m_TouchedIn = m_Place;
    m_TouchedThing = widget->name;
    return ActOn(point);
}

std::string Monkey::TouchLevel() {
    return ActOn(Chance(70) ? PointOfLevel() : AnyPoint());
}

std::string Monkey::ActOn(Vector2 point) {
    const size_t roll = m_Random.Below(100);
    const std::string button = m_Random.Below(8) ? " 0" : m_Random.Below(2) ? " 1" : " 2";
    if (roll < 60) return WithPoint("click", point) + button;
    if (roll < 66) return WithPoint("double", point) + button;
    const Vector2 to = Chance(50) ? point + Vector2(m_Random.Next(), m_Random.Next()) * 150.0f : AnyPoint();
    if (roll < 82) return WithPoint(WithPoint("drag", point), to) + button;
    if (roll < 88) return WithPoint("tap 1", point);
    if (roll < 92) return WithPoint(WithPoint("swipe 1", point), to);
    if (roll < 95) return WithPoint("pinch", point) + (Chance(50) ? " 100 300" : " 300 100");
    m_Plan.push_back("wheel " + std::to_string(static_cast<int>(m_Random.Below(7)) - 3));
    return WithPoint("drag", point) + WithPoint("", point) + " 0";
}

std::string Monkey::PressRandomKey() {
    KeyCode key = KeyCode::Escape;
    if (Chance(80)) {
        const Binding& binding = Bindings::m_Bindings[m_Random.Below(Bindings::m_Bindings.size())];
        key = Chance(80) ? binding.m_KeyCode : binding.m_AltKeyCode;
    } else if (Chance(70)) {
        key = Input::AllKeys()[m_Random.Below(Input::AllKeys().size())];
    }
    constexpr KeyCode Held[] = {KeyCode::LeftControl, KeyCode::LeftShift, KeyCode::LeftAlt,
                                KeyCode::RightControl};
    return Key(key, Chance(15) ? Held[m_Random.Below(std::size(Held))] : KeyCode::None);
}

std::string Monkey::Write() {
    constexpr KeyCode Ends[] = {KeyCode::Return, KeyCode::Return, KeyCode::Tab,      KeyCode::Escape,
                                KeyCode::Delete, KeyCode::Home,   KeyCode::Backspace};
    if (Chance(60)) m_Plan.push_back(Key(Ends[m_Random.Below(std::size(Ends))]));
    if (Chance(10)) return Key(LetterKey("ACVXZ"[m_Random.Below(5)]), KeyCode::LeftControl);
    return std::string("write ") + Texts[m_Random.Below(std::size(Texts))];
}

std::string Monkey::Resize() {
    return std::string("size ") + (Chance(50) ? Sizes[0] : Sizes[m_Random.Below(std::size(Sizes))]);
}

std::string Monkey::RunSolvedLevel() {
    if (Chance(80)) m_Plan.push_back("solve");
    if (Chance(60)) {
        m_Plan.push_back(ClickOn("SimButton"));
        if (Chance(70)) m_Plan.push_back(Wait(200, 100));
    }
    return Wait(2, 16);
}

// Loads a level into the editor. One that can be passed is then sent to the workshop, if there is a service.
std::string Monkey::Furnish() {
    if (Chance(40)) return "furnish Everything";
    m_Route = ToSubmission;
    m_Plan.push_back(Wait(10, 100));
    constexpr const char* Kinds[] = {"", " unlimited", " shared"};
    return std::string("furnish 1-01") + Kinds[m_Random.Below(std::size(Kinds))];
}

std::string Monkey::Draw() {
    const auto& joints = BridgeJoints::m_Joints;
    if (joints.empty()) return ActOn(AnyPoint());
    const BridgeJoint& joint = *joints[m_Random.Below(joints.size())];
    const float x = m_Random.Next(), y = m_Random.Next();
    return WithPoint(WithPoint("swipe 1", OnScreen(joint)), OnScreen(joint, Vector2(x, y) * 2.5f));
}

std::string Monkey::SelectBridge() {
    const float right = static_cast<float>(Screen::Width()), top = static_cast<float>(Screen::Height());
    const Vector2 from(right * 0.05f, top * 0.2f), to(right * (Chance(50) ? 0.95f : 0.5f), top * 0.85f);
    m_Plan.push_back(WithPoint(WithPoint("drag", from), to) + " 0");
    return ClickOn("SelectButton");
}

std::string Monkey::ClickOn(const char* widget) {
    const SceneObject* object = GameUI::m_Instance->Object().FindBelow(widget);
    return WithPoint("click", object->Get<Element>()->PixelRect().Center()) + " 0";
}

Vector2 Monkey::AnyPoint() {
    return {static_cast<float>(m_Random.Below(static_cast<size_t>(Screen::Width()))),
            static_cast<float>(m_Random.Below(static_cast<size_t>(Screen::Height())))};
}

Vector2 Monkey::PointOfLevel() {
    const auto& joints = BridgeJoints::m_Joints;
    const auto& items = SandboxItems::m_Items;
    const bool takesItem = GameStateManager::GetState() == GameState::SANDBOX ? Chance(80) : Chance(10);
    const Component* thing = nullptr;
    if (takesItem && !items.empty()) {
        const SandboxItem* item = items[m_Random.Below(items.size())];
        m_TouchedIn = m_Place;
        m_TouchedThing = NameOf(item->m_Type);
        thing = item;
    }
    if (!takesItem && !joints.empty()) thing = joints[m_Random.Below(joints.size())];
    if (!thing) return AnyPoint();
    const float x = m_Random.Next(), y = m_Random.Next();
    const Vector2 around = Chance(50) ? Vector2() : Vector2(x, y) * 2.0f;
    return OnScreen(*thing, around);
}

std::string Monkey::WithPoint(const std::string& verb, Vector2 point) {
    return verb + " " + std::to_string(std::lround(point.x)) + " " + std::to_string(std::lround(point.y));
}
