#pragma once

#include <functional>
#include <memory>
#include <string>

namespace ResponseData {
struct Item;
}

// Fetches the level of an item, past the queue of commands and without a token, and stores it on this device.
// Many may run at once. A reply that is no level fails, and leaves an earlier download alone.
class WorkshopLevelDownload {
  public:
    using OnDone = std::function<void(const std::string& failure)>;  // empty: the level is stored

    static void Start(std::shared_ptr<ResponseData::Item> item, OnDone onDone);
    static void LogOutcome(const std::string& failure);
};
