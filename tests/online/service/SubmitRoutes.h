#pragma once

#include "tests/online/service/ItemRoutes.h"

// The part of WebService with which authors send, replace, reword and delete their levels.
class SubmitRoutes {
  public:
    explicit SubmitRoutes(WebService& service);

  private:
    using Change = std::function<WebService::Reply(ItemRoutes::Item&, const WebService::Request&)>;

    void AddOwnItemRoute(const std::string& pattern, Change change);
    WebService::Reply TakeUpload(ItemRoutes::Item* replaced, const WebService::Request& request);

    WebService& m_Service;
    ItemRoutes& m_Items;
};
