#pragma once

#include <algorithm>
#include <functional>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "foundation/ScopedState.h"

// Finds the template with this name. Logs a warning and returns null if the game doesn't have it.
engine::SceneObject* FindPrefabOfRecord(std::string_view prefabName);
// Starts loading the object's meshes on other threads. Without a window it does nothing, because most meshes
// are then never used.
void PreloadMeshes(const engine::SceneObject& object);
// Copies a template. Returns null if it is of another kind: a level from the web may name any template.
template <class Kind>
Kind* Instantiate(const engine::SceneObject* prefab, engine::Vector3 position,
                  engine::Quaternion rotation = {}, engine::SceneObject* parent = nullptr) {
    if (!prefab || !prefab->Get<Kind>()) return nullptr;
    const engine::SceneObject& made = engine::SceneObject::CopyAt(*prefab, position, rotation, parent);
    PreloadMeshes(made);
    return made.template Get<Kind>();
}

// Returns `isIntact`. Logs a warning that a damaged record of this kind is skipped if it is false.
bool AcceptRecord(bool isIntact, std::string_view kind);
// Whether all numbers are finite and small enough to calculate with. Damaged files may contain anything.
bool IsSane(float value);
bool IsSane(engine::Vector3 value);
bool IsSane(const std::vector<engine::Vector2>& points);

// Protects the game from levels that ask for enormous objects: a record of twenty bytes can ask for thousands
// of planks. Objects up to the usual size are always built. What exceeds that size is taken from a quota,
// which all objects of the kind share and which no real level uses up.
class SizeQuota {
  public:
    SizeQuota(std::string_view kind, float usualSize, float quota)
        : m_Kind(kind), m_UsualSize(usualSize), m_Remaining(quota) {}
    [[nodiscard]] bool TryUse(float size);  // logs a warning when it returns false for the first time

  private:
    std::string_view m_Kind;
    float m_UsualSize;
    float m_Remaining;
    bool m_HasWarned = false;
};

// Base class of the lists of objects (Rocks, Ramps ...). `m_All` has the objects in the order of their
// creation, in which they are also saved and added to the physics. A deleted object is switched off at once,
// but stays in the list until the end of the frame.
template <class Kind>
class LevelObjects {
  public:
    static void Register(Kind* object) {
        if (std::find(m_All.begin(), m_All.end(), object) == m_All.end()) m_All.push_back(object);
    }
    static void Unregister(Kind* object) { std::erase(m_All, object); }

    static void DestroyAll() {
        for (Kind* object : m_All) Destroy(object);
        m_All.clear();
    }
    static void UpdateOutlines() { ForEachActive(&Kind::UpdateOutline); }
    static void DisableOutlines() { ForEachActive(&Kind::DisableOutline); }

  protected:
    static inline LevelScoped<std::vector<Kind*>> m_All{};

    // The object gets the name of its template. Its record stores that name, to find the template again.
    static Kind* Create(const engine::SceneObject* prefab, engine::Vector3 pos, engine::Quaternion rot) {
        Kind* object = Instantiate<Kind>(prefab, pos, rot);
        if (object) Register(object);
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
    static Kind* FindActive(Test test) {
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
