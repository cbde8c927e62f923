/*
 * Plays the game by putting reports into the queue of Input and then running frames, so that the
 * game has had a frame to react when a call returns. Paths are looked up in the canvases afresh on
 * each call. Click, Tap and MoveOver first pass the checks of GetClickFailureReason() and then act
 * on plain pixels. The state of the simulated pointer is kept between calls, so Press() and
 * Release() work wherever the last MoveTo() left it.
 */
#include "engine/platform/Driver.h"

#include <cmath>

#include "engine/core/AsyncSave.h"
#include "engine/platform/Screen.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"

namespace engine::Driver {
namespace {

constexpr int Finger = 1;

struct Pointer {
    bool isFinger = false;
    bool isDown = false;
    Vector2 position;
};

// `isDown` follows the finger only; a held mouse button is known to Input alone.
Pointer pointer;

// Finds an object below another one by its path, in which names in between may be missing. If `visible` is
// true, hidden objects are ignored.
SceneObject* FindBelow(const SceneObject& object, std::string_view path, bool visible) {
    const size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    for (SceneObject* child : object.Children()) {
        if (visible && !child->IsActiveInTree()) continue;
        if (child->name == name) {
            if (slash == std::string_view::npos) return child;
            if (SceneObject* found = FindBelow(*child, path.substr(slash + 1), visible)) return found;
        }
        // Searches for the whole path again one level deeper, which is what lets names be left
        // out: "A/C" finds C in A/B/C. The search goes depth first, and the first match wins.
        if (SceneObject* found = FindBelow(*child, path, visible)) return found;
    }
    return nullptr;
}

// Later canvases are searched first. The object of a canvas itself never matches, only those below
// it.
SceneObject* Find(std::string_view path) {
    // Visible objects come first, because several panels may have a button with the same name.
    for (const bool visible : {true, false})
        for (size_t i = Canvas::All().size(); i-- > 0;)
            if (SceneObject* found = FindBelow(Canvas::All()[i]->Object(), path, visible)) return found;
    return nullptr;
}

std::string Quoted(std::string_view path) {
    return "'" + std::string(path) + "' ";
}

bool IsInside(const SceneObject& object, const SceneObject& outer) {
    return &object == &outer || object.IsBelow(outer);
}

template <class Action>
std::string ActOn(std::string_view path, Action action) {
    std::string reason = GetClickFailureReason(path);
    // An empty reason guarantees that the object and its Element exist. The middle is computed
    // once, before any frame runs, so a widget that moves meanwhile isn't followed.
    if (reason.empty()) action(Find(path)->Get<Element>()->PixelRect().Center());
    return reason;
}

void SetButton(int button, bool down) {
    // Other buttons stay mouse buttons even while a finger is in use.
    if (pointer.isFinger && button == 0)
        Input::ReportTouch(Finger, pointer.position, pointer.isDown = down);
    else
        Input::ReportKey(Input::MouseKey(button), down);
    RunFrames();
}

}  // namespace

void RunFrames(int count, double secondsEach) {
    // Each save waits up to a second for the disk, so that its result is known in the next frame.
    AsyncSave::SetBlockingSeconds(1.0);
    for (int i = 0; i < count; i++) RunFrame(secondsEach);
}

void RunSeconds(double seconds) {
    // Rounds up to whole frames: 0.5 seconds are 30 frames, and 0.01 seconds are one.
    RunFrames(static_cast<int>(std::ceil(seconds * 60.0)));
}

std::string GetClickFailureReason(std::string_view path) {
    LayOutInterface();
    // Find() prefers visible objects, so a hidden result means that no visible one matches the
    // path.
    const SceneObject* object = Find(path);
    if (!object) return Quoted(path) + "does not exist";
    if (!object->IsActiveInTree()) return Quoted(path) + "is hidden";
    const Element* element = object->Get<Element>();
    if (!element) return Quoted(path) + "is no widget";
    const Vector2 middle = element->PixelRect().Center();
    if (!Rect{0.0f, 0.0f, Screen::Size().x, Screen::Size().y}.Contains(middle))
        return Quoted(path) + "is off the screen";
    const std::vector<SceneObject*> hits = HitTest(middle);
    if (hits.empty()) return Quoted(path) + "takes no clicks";
    // A hit on a part of the widget, such as the label on a button, counts as a hit on the widget.
    if (!IsInside(*hits.front(), *object)) return Quoted(path) + "is covered by '" + hits.front()->name + "'";
    return "";
}

std::string MoveOver(std::string_view path) {
    return ActOn(path, [](Vector2 middle) { MoveTo(middle); });
}

std::string Click(std::string_view path, int button) {
    return ActOn(path, [&](Vector2 middle) {
        MoveTo(middle);
        Press(button);
        Release(button);
    });
}

std::string Tap(std::string_view path) {
    // Touches directly, whatever UseFinger() has set, and leaves `pointer` alone. The release gets
    // its own frame, because Input doesn't apply it in the same turn as the press.
    return ActOn(path, [](Vector2 middle) {
        Input::ReportTouch(Finger, middle, true);
        RunFrames();
        Input::ReportTouch(Finger, middle, false);
        RunFrames();
    });
}

void UseFinger(bool use) {
    pointer.isFinger = use;
}

void MoveTo(Vector2 pixels) {
    pointer.position = pixels;
    if (!pointer.isFinger) Input::ReportPointer(pixels);
    // A finger in the air reports nothing; its position is only stored for the next Press(). For a
    // finger that is already down, Input takes another touch report as a movement.
    if (pointer.isFinger && pointer.isDown) Input::ReportTouch(Finger, pixels, true);
    RunFrames();
}

void Press(int button) {
    SetButton(button, true);
}

void Release(int button) {
    SetButton(button, false);
}

void PressKey(KeyCode key) {
    Input::ReportKey(key, true);
    RunFrames();
    Input::ReportKey(key, false);
    RunFrames();
}

void Type(std::string_view text) {
    Input::ReportText(text);
    RunFrames();
}

std::vector<std::string> ShownTexts() {
    std::vector<std::string> texts;
    for (const Canvas* canvas : Canvas::All())
        for (const ShownWidget& shown : ShownWidgets(*canvas))
            if (const auto* label = dynamic_cast<const Label*>(shown.widget);
                label && shown.look.alpha > 0.0f)
                if (const std::string text = label->Text(); !text.empty()) texts.push_back(text);
    return texts;
}

std::string TextOf(std::string_view path) {
    const SceneObject* object = Find(path);
    // Hidden labels count too. The result is also "" if there is no such object or label.
    const Label* label = object ? object->GetBelow<Label>(InactiveToo) : nullptr;
    return label ? label->Text() : "";
}

}  // namespace engine::Driver
