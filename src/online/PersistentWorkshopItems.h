#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "online/client/ResponseData.h"

// The workshop's levels that lie on this device. It keeps none yet.
class PersistentWorkshopItems {
  public:
    static bool Exists(const std::string& /*itemId*/) { return false; }
    static void Create(const ResponseData::Item&, std::span<const uint8_t> /*previewData*/,
                       std::span<const uint8_t> /*payloadData*/) {}
};
