#pragma once

#include "engine/scene/Scene.h"

namespace Common::Class {

// A component that the scene holds once.
template <class TClass>
class SingletonBehaviour : public engine::Component {
  public:
    // The first active one in the scene, or none. While there is none, every call searches again.
    static TClass* instance() {
        static engine::Ref<TClass> known;
        if (!known) known = engine::Scene::Find<TClass>();
        return known;
    }
};

}  // namespace Common::Class
