#pragma once

#include <algorithm>
#include <functional>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "foundation/Lives.h"

// The template that a record names. None, with a warning, for a name that the game doesn't know.
engine::SceneObject* FindPrefabOfRecord(std::string_view prefabName);
// Starts loading the object's meshes on other threads. Without a window it does nothing, because most meshes
// are then never used.
void PrepareMeshes(const engine::SceneObject& object);
// A copy of the template. None for one of another kind, which a level from outside may well name.
template <class Kind>
Kind* MakeOfKind(const engine::SceneObject* prefab, engine::Vector3 position,
                 engine::Quaternion rotation = {}, engine::SceneObject* parent = nullptr) {
    if (!prefab || !prefab->Get<Kind>()) return nullptr;
    const engine::SceneObject& made = engine::SceneObject::CopyAt(*prefab, position, rotation, parent);
    PrepareMeshes(made);
    return made.template Get<Kind>();
}

// Passes `isSound` on, with a warning when it is false.
bool AcceptRecord(bool isSound, std::string_view kind);
// Files can hold any bits. These are numbers, and small enough to calculate with.
bool IsSane(float value);
bool IsSane(engine::Vector3 value);
bool IsSane(const std::vector<engine::Vector2>& points);

// A record of twenty bytes can ask for thousands of planks. Those of a usual size are always built; what
// goes beyond that comes out of a reserve that all records of the kind share, and no real level uses up.
class SizeReserve {
  public:
    SizeReserve(std::string_view kind, float usualSize, float reserve)
        : m_Kind(kind), m_UsualSize(usualSize), m_Left(reserve) {}
    [[nodiscard]] bool Admits(float size);  // with a warning at the first refusal

  private:
    std::string_view m_Kind;
    float m_UsualSize;
    float m_Left;
    bool m_HasWarned = false;
};

// The live objects of one kind in the order of their creation, which is also that of saving and of the
// physics. A deleted one is switched off at once, and listed until the end of the frame.
template <class Kind>
class LevelObjects {
  public:
    static void Enlist(Kind* object) {
        if (std::find(m_All.begin(), m_All.end(), object) == m_All.end()) m_All.push_back(object);
    }
    static void Unlist(Kind* object) { std::erase(m_All, object); }

    static void DestroyAll() {
        for (Kind* object : m_All) Destroy(object);
        m_All.clear();
    }
    static void UpdateOutlines() { ForEachActive(&Kind::UpdateOutline); }
    static void DisableOutlines() { ForEachActive(&Kind::DisableOutline); }

  protected:
    static inline OfLevel<std::vector<Kind*>> m_All{};

    // It bears the name of its template, by which its record finds that again.
    static Kind* Create(const engine::SceneObject* prefab, engine::Vector3 pos, engine::Quaternion rot) {
        Kind* object = MakeOfKind<Kind>(prefab, pos, rot);
        if (object) Enlist(object);
        return object;
    }

    static void Destroy(Kind* object) {
        if (!object) return;
        object->Object().Discard();
    }

    template <class Call>
    static void ForEachActive(Call call) {
        for (Kind* object : m_All)
            if (object->Object().IsActive()) std::invoke(call, *object);
    }

    template <class Test>
    static Kind* FirstActive(Test test) {
        for (Kind* object : m_All)
            if (object->Object().IsActive() && test(*object)) return object;
        return nullptr;
    }

    template <class Proxy>
    static std::vector<Proxy> MakeProxies(Proxy (*makeProxy)(const Kind&)) {
        std::vector<Proxy> proxies;
        ForEachActive([&](const Kind& object) { proxies.push_back(makeProxy(object)); });
        return proxies;
    }
};
