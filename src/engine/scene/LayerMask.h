#pragma once

#include <cstdint>

namespace engine {

class FieldReader;
class FieldWriter;
class Json;

// A set of layers of scene objects, with one bit for each of the 32 layers. Content files list the layers by
// name.
struct LayerMask {
    uint32_t bits = ~0u;

    constexpr bool Has(int layer) const { return (bits >> layer) & 1; }
    friend constexpr bool operator==(LayerMask, LayerMask) = default;
};

void ReadValue(LayerMask& mask, const Json& json, FieldReader& reader);
Json WriteValue(const LayerMask& mask, FieldWriter& writer);

}  // namespace engine
