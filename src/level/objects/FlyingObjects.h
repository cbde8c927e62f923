/*
 * Gives the shared list of solid objects a public interface for flying objects: creating,
 * deleting, and converting to and from records. Serialize and Deserialize handle the whole level,
 * the proxy methods one object.
 */
#pragma once

#include "level/objects/FlyingObject.h"
#include "level/objects/SolidObjects.h"
#include "records/level/FlyingObjectProxy.h"

// All flying objects of the level. Creates them and converts them to records and back.
class FlyingObjects : public SolidObjects<FlyingObject> {
  public:
    // Another name for the inherited list, not a copy, so changes through either name show in
    // both.
    static inline std::vector<FlyingObject*>& m_FlyingObjects = m_All;

    static FlyingObject* CreateFlyingObject(const engine::SceneObject* prefab, engine::Vector3 pos,
                                            engine::Quaternion rot) {
        return Create(prefab, pos, rot);
    }
    static void DestroyFlyingObject(FlyingObject* flyingObject) { Destroy(flyingObject); }

    static FlyingObjectProxy MakeProxy(const FlyingObject& flyingObject);
    // Returns null if no object could be made.
    static FlyingObject* CreateFlyingObjectFromProxy(const FlyingObjectProxy& proxy);
    static void ApplyProxyToFlyingObject(FlyingObject& flyingObject, const FlyingObjectProxy& proxy);
    static std::vector<FlyingObjectProxy> Serialize() { return MakeProxies(MakeProxy); }
    static void Deserialize(const std::vector<FlyingObjectProxy>& proxies);
};
