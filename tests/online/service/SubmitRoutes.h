#pragma once

#include "tests/online/service/ItemRoutes.h"

// What authors do to their levels on the service: send, replace, reword and delete them.
class SubmitRoutes {
  public:
    explicit SubmitRoutes(WebService& service);

  private:
    using Change = std::function<WebService::Reply(ItemRoutes::Item&, const WebService::Request&)>;

    void RouteOfOwnItem(const std::string& pattern, Change change);
    WebService::Reply TakeUpload(ItemRoutes::Item* replaced, const WebService::Request& request);

    WebService& m_Service;
    ItemRoutes& m_Items;
};
