/*
 * Converts flying objects to records and builds them again from records. Position, scale, template
 * name and undo id are recorded, but no rotation.
 */
#include "level/objects/FlyingObjects.h"

#include "level/SandboxItem.h"

FlyingObjectProxy FlyingObjects::MakeProxy(const FlyingObject& flyingObject) {
    const engine::Transform& pose = flyingObject.GetTransform();
    return {pose.Position(), pose.LocalScale(), flyingObject.Object().name,
            flyingObject.m_SandboxItem->m_UndoGuid};
}

FlyingObject* FlyingObjects::CreateFlyingObjectFromProxy(const FlyingObjectProxy& proxy) {
    FlyingObject* flyingObject = CreateForProxy(proxy);
    // Creation may return null, which is passed on to the caller.
    if (flyingObject) ApplyProxyToFlyingObject(*flyingObject, proxy);
    return flyingObject;
}

void FlyingObjects::ApplyProxyToFlyingObject(FlyingObject& flyingObject, const FlyingObjectProxy& proxy) {
    flyingObject.Place(proxy.m_Pos, proxy.m_Scale);
}

void FlyingObjects::Deserialize(const std::vector<FlyingObjectProxy>& proxies) {
    // A record that yields no object is passed over, and the remaining ones are still built.
    for (const FlyingObjectProxy& proxy : proxies) CreateFlyingObjectFromProxy(proxy);
}
