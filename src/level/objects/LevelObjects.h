#pragma once

#include <algorithm>
#include <functional>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "foundation/Lives.h"

// Returns the template that a record names. For an unknown name, logs a warning and returns null.
engine::SceneObject* FindPrefabOfRecord(std::string_view prefabName);
// Returns a copy of the template, or null if the template is of another kind. A damaged or foreign file may
// name such a template.
template <class Kind>
Kind* MakeOfKind(const engine::SceneObject* prefab, engine::Vector3 position,
                 engine::Quaternion rotation = {}, engine::SceneObject* parent = nullptr) {
    if (!prefab || !prefab->Get<Kind>()) return nullptr;
    return engine::SceneObject::CopyAt(*prefab, position, rotation, parent).template Get<Kind>();
}

// Returns `isSound`, and logs a warning if it is false.
bool AcceptRecord(bool isSound, std::string_view kind);
// Whether a value from a file is a number, and small enough to calculate with.
bool IsSane(float value);
bool IsSane(engine::Vector3 value);
bool IsSane(const std::vector<engine::Vector2>& points);

// Keeps a damaged or malicious file from using up memory, because a record of twenty bytes can ask for
// thousands of planks. Objects of a usual size are always accepted. Larger ones use up a reserve that all
// records of the kind share, and that is far larger than any real level needs.
class SizeReserve {
  public:
    SizeReserve(std::string_view kind, float usualSize, float reserve)
        : m_Kind(kind), m_UsualSize(usualSize), m_Left(reserve) {}
    [[nodiscard]] bool Admits(float size);  // logs a warning at the first refusal

  private:
    std::string_view m_Kind;
    float m_UsualSize;
    float m_Left;
    bool m_HasWarned = false;
};

// The registry of all objects of one kind, such as Rocks. The list has the order in which the objects were
// created, which is also the order of saving and of the physics. A deleted object is deactivated at once, but
// stays in the list until the end of the frame.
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

    // The object is named after its template. Records store that name to find the template again.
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
