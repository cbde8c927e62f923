#pragma once

#include "level/objects/LevelObjects.h"
#include "level/objects/SolidObject.h"

// The registry of one kind of SolidObject.
template <class Kind>
class SolidObjects : public LevelObjects<Kind> {
    using Base = LevelObjects<Kind>;

  public:
    static void AddToSimulation() { Base::ForEachActive(&Kind::AddToSimulation); }
    static void UpdatePolygonShapes() { Base::ForEachActive(&Kind::UpdatePolygonShapes); }

    static bool OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape) {
        return Base::FirstActive([&](const Kind& object) { return object.OverlapsPolygonShape(shape); });
    }

    // Of the objects that overlap the shape, returns the one closest to pos. If several are equally close,
    // the first one wins.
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
    // Creates an object from its record's template. The caller applies the rest of the record, such as the
    // position.
    template <class Proxy>
    static Kind* CreateForProxy(const Proxy& proxy) {
        if (!AcceptRecord(IsSane(proxy.m_Pos) && IsSane(proxy.m_Scale), proxy.m_PrefabName)) return nullptr;
        return Base::Create(FindPrefabOfRecord(proxy.m_PrefabName), proxy.m_Pos, {});
    }
};
