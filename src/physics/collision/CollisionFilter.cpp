/*
 * Fills a table that holds, for each layer, a 64-bit set of the layers it touches. The constructor
 * starts from empty sets and only adds pairs, so the order of its blocks doesn't matter and naming
 * a pair twice does no harm. Each pair goes through EnableCollision, which writes both directions,
 * so a list need only name a pair from one side, and a layer's full set may come from several
 * blocks.
 */
#include "physics/collision/CollisionFilter.h"

#include <initializer_list>

namespace KeloPhysics {

CollisionFilter::CollisionFilter() {
    using enum Layer;
    const auto enable = [this](Layer layer, std::initializer_list<Layer> others) {
        for (Layer other : others) EnableCollision(layer, other, true);
    };

    for (size_t other = 0; other < Count; ++other) {
        // CollideNothing is skipped here and named in no list below, so its set stays empty.
        // Without this test it would touch CollideEverything.
        if (Layer(other) != CollideNothing) EnableCollision(CollideEverything, Layer(other), true);
    }

    constexpr Layer customShapes[] = {CustomShape,
                                      CustomShape_vsNode,
                                      CustomShape_vsRoad,
                                      CustomShape_vsNodeAndRoad,
                                      Fixed_CustomShape,
                                      Fixed_CustomShape_vsNode,
                                      Fixed_CustomShape_vsRoad,
                                      Fixed_CustomShape_vsNodeAndRoad,
                                      CustomShape_vsNodeAndSplitNode,
                                      CustomShape_vsRoadAndSplitRoad,
                                      CustomShape_vsNodeAndRoadAndSplitNodeAndRoad,
                                      Fixed_CustomShape_vsNodeAndSplitNode,
                                      Fixed_CustomShape_vsRoadAndSplitRoad,
                                      Fixed_CustomShape_vsNodeAndRoadAndSplitNodeAndRoad};
    for (Layer customShape : customShapes) {
        enable(customShape, {Terrain, Rock, Vehicle, WaterBlock_Trigger});
        // Custom shapes touch each other whatever their suffix, and their own layer too.
        for (Layer other : customShapes) EnableCollision(customShape, other, true);
    }

    // Vehicles also touch custom shapes, by the loop above, and both triggers, by the lists at the
    // end. No debris layer is paired with them, so they pass through debris.
    enable(Vehicle, {Vehicle, Terrain, PlatformSurface, PlatformBase_unused, Rock, Balloon, RoadEdge,
                     RoadEdgeConnectedToSplitNode});

    // Layers of custom shapes come in pairs, with and without "Fixed_" in the name. Both touch the same
    // layers, except that only the "Fixed_" ones stop debris. Road joints pass through the layers named
    // "NodeAndRoad", although other joints don't: levels rely on it.
    enable(NonRoadNode,
           {Terrain, Rock, CustomShape_vsNode, CustomShape_vsNodeAndRoad, CustomShape_vsNodeAndSplitNode,
            CustomShape_vsNodeAndRoadAndSplitNodeAndRoad, Fixed_CustomShape_vsNode,
            Fixed_CustomShape_vsNodeAndRoad, Fixed_CustomShape_vsNodeAndSplitNode,
            Fixed_CustomShape_vsNodeAndRoadAndSplitNodeAndRoad});
    // Unlike NonRoadNode, this list has no Terrain or Rock, and of the custom shapes only those
    // with SplitNode in the name.
    enable(SplitNode,
           {CustomShape_vsNodeAndSplitNode, CustomShape_vsNodeAndRoadAndSplitNodeAndRoad,
            Fixed_CustomShape_vsNodeAndSplitNode, Fixed_CustomShape_vsNodeAndRoadAndSplitNodeAndRoad});
    enable(RoadNode, {Terrain, Rock, CustomShape_vsNode, CustomShape_vsNodeAndSplitNode,
                      Fixed_CustomShape_vsNode, Fixed_CustomShape_vsNodeAndSplitNode});
    enable(SplitRoadNode, {CustomShape_vsNodeAndSplitNode, Fixed_CustomShape_vsNodeAndSplitNode});
    enable(RoadEdge, {CustomShape_vsRoad, CustomShape_vsNodeAndRoad, CustomShape_vsRoadAndSplitRoad,
                      CustomShape_vsNodeAndRoadAndSplitNodeAndRoad, Fixed_CustomShape_vsRoad,
                      Fixed_CustomShape_vsNodeAndRoad, Fixed_CustomShape_vsRoadAndSplitRoad,
                      Fixed_CustomShape_vsNodeAndRoadAndSplitNodeAndRoad});
    enable(RoadEdgeConnectedToSplitNode,
           {CustomShape_vsRoadAndSplitRoad, CustomShape_vsNodeAndRoadAndSplitNodeAndRoad,
            Fixed_CustomShape_vsRoadAndSplitRoad, Fixed_CustomShape_vsNodeAndRoadAndSplitNodeAndRoad});
    enable(DebrisNonRoadNode,
           {Terrain, Rock, Fixed_CustomShape_vsNode, Fixed_CustomShape_vsNodeAndRoad,
            Fixed_CustomShape_vsNodeAndSplitNode, Fixed_CustomShape_vsNodeAndRoadAndSplitNodeAndRoad});
    enable(DebrisRoadNode, {Terrain, Rock, Fixed_CustomShape_vsNode, Fixed_CustomShape_vsNodeAndSplitNode});
    enable(DebrisRoadEdge,
           {Fixed_CustomShape_vsRoad, Fixed_CustomShape_vsNodeAndRoad, Fixed_CustomShape_vsRoadAndSplitRoad,
            Fixed_CustomShape_vsNodeAndRoadAndSplitNodeAndRoad});

    // Road edges are absent, so a bridge meets water only through its joints. Custom shapes were
    // paired with this layer above.
    enable(WaterBlock_Trigger,
           {Vehicle, SplitNode, NonRoadNode, RoadNode, DebrisNonRoadNode, DebrisRoadNode});
    enable(VisibilityArea_Trigger, {Vehicle});
}

// Both sets have to change together, or IsColliding(a, b) and IsColliding(b, a) would differ. For
// layers 3 and 5, true adds 1 << 5 = 32 to set 3 and 1 << 3 = 8 to set 5, and false clears just
// these two bits. If a equals b, the same bit is written twice.
void CollisionFilter::EnableCollision(Layer a, Layer b, bool value) {
    const auto set = [&](Layer layer, Layer other) {
        uint64_t& layers = m_CollisionMasks[size_t(layer)];
        layers = value ? layers | Bit(other) : layers & ~Bit(other);
    };
    set(a, b);
    set(b, a);
}

}  // namespace KeloPhysics
