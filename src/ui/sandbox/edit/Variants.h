#pragma once

#include <vector>

#include "engine/scene/Ref.h"

namespace engine {
class Button;
class Component;
class Label;
class SceneObject;
}  // namespace engine

// The looks that an object can have. It bears the name of its template, and is found among them by that.
class Variants {
  public:
    using Templates = std::vector<engine::Ref<engine::SceneObject>>;

    Variants(const Templates& templates, const engine::Component& object);

    // Both are none for an object that is not among them, the second also where there is no other.
    const engine::SceneObject* Own() const;
    const engine::SceneObject* Next() const;
    // The button is hidden where there is no choice.
    void ShowOn(engine::Button& button, engine::Label& text) const;

  private:
    const Templates& m_Templates;
    size_t m_Index = 0;  // their number, for a stranger
};
