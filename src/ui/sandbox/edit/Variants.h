#pragma once

#include <vector>

#include "engine/scene/Ref.h"

namespace engine {
class Button;
class Component;
class Label;
class SceneObject;
}  // namespace engine

// The styles of an object, such as the kinds of rock. Each is a template. An object has the name of its
// template, which tells its present style.
class Variants {
  public:
    using Templates = std::vector<engine::Ref<engine::SceneObject>>;

    Variants(const Templates& templates, const engine::Component& object);

    // Both return null if the object's template is not in the list. Next() also returns null if there is only
    // one style.
    const engine::SceneObject* Own() const;
    const engine::SceneObject* Next() const;
    // Hides the button if there is only one style.
    void ShowOn(engine::Button& button, engine::Label& text) const;

  private:
    const Templates& m_Templates;
    size_t m_Index = 0;  // the size of the list if the template is not in it
};
