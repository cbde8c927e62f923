#pragma once

#include "engine/scene/Scene.h"

namespace Common::Class {

// Base for a component that exists only once in a scene.
template <class TClass>
class SingletonBehaviour : public engine::Component {
  public:
    // Returns the first active component of this type, or null. The result is cached, but while there is
    // none, each call searches the scene again.
    static TClass* instance() {
        static engine::Ref<TClass> known;
        if (!known) known = engine::Scene::Find<TClass>();
        return known;
    }
};

}  // namespace Common::Class
