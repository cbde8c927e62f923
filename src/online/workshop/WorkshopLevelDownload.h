#pragma once

#include <functional>
#include <memory>
#include <string>

namespace ResponseData {
struct Item;
}

// Downloads the level of a workshop item and stores it on this device. The request needs no token and doesn't
// wait in TnManager's queue, so many can run at once. If the reply isn't a level, the download fails and an
// earlier one stays.
class WorkshopLevelDownload {
  public:
    using OnDone = std::function<void(const std::string& failureMessage)>;  // empty if the level was stored

    static void Start(std::shared_ptr<ResponseData::Item> item, OnDone onDone);
    static void LogOutcome(const std::string& failureMessage);
};
