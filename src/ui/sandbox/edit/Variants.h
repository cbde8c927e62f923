#pragma once

#include <vector>

#include "engine/scene/Ref.h"

namespace engine {
class Button;
class Component;
class Label;
class SceneObject;
}  // namespace engine

// The variants of an object that the player can choose from, such as all shapes of rocks. An object has the
// name of the template that it was copied from, which tells the variant that it is.
class Variants {
  public:
    using Templates = std::vector<engine::Ref<engine::SceneObject>>;

    Variants(Templates templates, const engine::Component& object);

    // The template of the object itself, and the one after it. Both are null if the object is none of the
    // variants. Next is also null if there is only one.
    const engine::SceneObject* Current() const;
    const engine::SceneObject* Next() const;
    // Shows the number of the variant. Hides the button if there is only one.
    void ShowOn(engine::Button& button, engine::Label& text) const;

  private:
    Templates m_Templates;
    size_t m_Index = 0;  // equal to the size of m_Templates if not found
};
