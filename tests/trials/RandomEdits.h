#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Random.h"
#include "tests/ui/sandbox/InTheEditor.h"

// Edits an object in the level editor in any way that the pointer, the keys and the panels offer. The trials
// then check what the edit has changed.
class RandomEdits : public InTheEditor {
  protected:
    using Ids = std::vector<std::string>;  // the m_UndoGuid of each object
    struct Edit {
        std::string description;  // says in a failure what was done; empty if nothing could be done
        // The edited objects; empty for a mere click, null for an edit of the whole level.
        std::optional<Ids> items;
    };

    Edit EditRandomly(SandboxItem& item);
    static std::vector<std::string> Levels();  // the names of all that the game ships
    static void CloseWindows();                // confirms questions, and closes other windows
    static void LookAt(const engine::Component& thing);
    static void Select(SandboxItem& item);  // and opens its panel
    // Types into a field of the open panel, such as "PosX".
    static void TypeNumber(const std::string& field, float number);
    // Finds a point on the screen, in pixels, where a press takes this item.
    static std::optional<Vector2> FindGrip(const SandboxItem& item);
    std::string ChooseAnyTheme();

    bool OneIn(size_t count) { return m_Random.Below(count) == 0; }
    engine::Random m_Random{1};

  private:
    engine::Vector2 RandomOffset(float x, float y);
    template <class Control>
    const Control* FindRandom(const engine::SceneObject& panel);
    static void ClickOn(const engine::Component& widget, double seconds = 0.0);

    void DragOnScreen(Vector2 from, Vector2 offset) const;
    Edit CancelDrag(SandboxItem& item);
    std::string ClickTwice(const SandboxItem& item);
    std::string ClickUnsteadily(const SandboxItem& item, float pixels);
    std::string Drag(const SandboxItem& item);
    static Ids SelectedIds();
    Ids SelectManyWith(const SandboxItem& item);
    Edit DragMany(const SandboxItem& item);
    Edit CopyOrDeleteMany(const SandboxItem& item);
    Edit DragHandle(const engine::SceneObject& panel, float reach = 2.0f);
    std::string DragIcon();
    std::string PressRandomKey();
    std::string PressAnythingIn(const engine::SceneObject& panel);
    std::string TypeAnythingIn(const engine::SceneObject& panel);
    static const engine::SceneObject* PanelInFront();
    Edit EditInPanel(const engine::SceneObject& first);
    std::string EditDropPanel(const engine::Component& panel, const std::string& button);
    Edit PlaceAnything();

    bool m_CancelsDrag = false;  // ends each drag with Escape before the release
};
