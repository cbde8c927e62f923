#pragma once

#include "level/objects/LevelObjects.h"
#include "level/objects/SolidObject.h"

// Base class of the lists of solid objects: Rocks, FlyingObjects and SupportPillars.
template <class Kind>
class SolidObjects : public LevelObjects<Kind> {
    using Base = LevelObjects<Kind>;

  public:
    static void AddToSimulation() { Base::ForEachActive(&Kind::AddToSimulation); }
    static void UpdatePolygonShapes() { Base::ForEachActive(&Kind::UpdatePolygonShapes); }

    static bool OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape) {
        return Base::FindActive([&](const Kind& object) { return object.OverlapsPolygonShape(shape); });
    }

    // Returns the object closest to `pos` among those that overlap `shape`, or null.
    static Kind* GetClosestThatOverlapPolygonShape(engine::Vector2 pos,
                                                   const KeloPhysics::PolygonShape& shape) {
        const auto distanceTo = [&](const Kind& object) {
            return Distance(object.GetTransform().Position().XY(), pos);
        };
        Kind* closest = nullptr;
        Base::ForEachActive([&](Kind& object) {
            if (object.OverlapsPolygonShape(shape) && (!closest || distanceTo(object) < distanceTo(*closest)))
                closest = &object;
        });
        return closest;
    }

  protected:
    // Creates the object from its template. The caller then applies the rest of the record.
    template <class Proxy>
    static Kind* CreateForProxy(const Proxy& proxy) {
        if (!AcceptRecord(IsSane(proxy.m_Pos) && IsSane(proxy.m_Scale), proxy.m_PrefabName)) return nullptr;
        return Base::Create(FindPrefabOfRecord(proxy.m_PrefabName), proxy.m_Pos, {});
    }
};
