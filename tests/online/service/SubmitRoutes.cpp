/*
 * Lets an author add an item to the list that ItemRoutes keeps, and change or remove it later. The
 * constructor adds five routes to the service. The four that touch an existing item go through
 * AddOwnItemRoute, which finds the item and checks its owner before the change runs. Create and
 * update share TakeUpload, which tells them apart by whether it is given an item.
 */
#include "tests/online/service/SubmitRoutes.h"

#include "foundation/utils/Utils.h"

SubmitRoutes::SubmitRoutes(WebService& service)
    : m_Service(service), m_Items(service.GetRoutes<ItemRoutes>()) {
    using Item = ItemRoutes::Item;
    using Reply = WebService::Reply;
    using Request = const WebService::Request&;
    service.Route("POST /v1/item/create", [this](Request request) { return TakeUpload(nullptr, request); });
    AddOwnItemRoute("POST /v1/item/{}/update",
                    [this](Item& item, Request request) { return TakeUpload(&item, request); });
    AddOwnItemRoute("POST /v1/item/{}/set/title", [](Item& item, Request request) {
        item.title = request.Field("title");
        return Reply::Of(item.ToJson());
    });
    AddOwnItemRoute("POST /v1/item/{}/set/description", [](Item& item, Request request) {
        item.description = request.Field("description");
        return Reply::Of(item.ToJson());
    });
    AddOwnItemRoute("DELETE /v1/item/{}/delete", [this](Item& item, Request) {
        m_Items.Remove(item.id);
        return Reply{204};
    });
}

void SubmitRoutes::AddOwnItemRoute(const std::string& pattern, Change change) {
    // The item is looked up anew for each request, so one that has been deleted gets 404. Owners
    // are compared by the address of the account, so a namesake gets 403.
    m_Service.Route(pattern, [this, change](const WebService::Request& request) {
        ItemRoutes::Item* item = m_Items.Find(request.parameters[0]);
        if (!item) return WebService::Reply{404};
        return item->owner == request.user ? change(*item, request) : WebService::Reply{403};
    });
}

WebService::Reply SubmitRoutes::TakeUpload(ItemRoutes::Item* replaced, const WebService::Request& request) {
    const auto payload = request.files.find("payload"), preview = request.files.find("preview_payload");
    // Checked before Add and before the first assignment, so a refused upload leaves neither a
    // blank item nor a half-changed one.
    if (payload == request.files.end() || preview == request.files.end() ||
        !Utils::VerifyMD5Hash(payload->second.bytes, request.Field("payload_hash")))
        return {422};

    // The user can't be null here: the path of the route begins with /v1/, so Answer replies 401
    // when there is no account.
    ItemRoutes::Item& item = replaced ? *replaced : m_Items.Add(*request.user, "");
    if (replaced) item.lastUpdate++;
    item.title = request.Field("title");
    item.description = request.Field("description");
    item.autoplay = request.Field("autoplay") == "1";
    item.metadata = {{"budget", request.Field("metadata[budget]")},
                     {"resources", request.Field("metadata[resources]")}};
    item.payload = m_Service.Store(payload->second.bytes);
    item.preview = m_Service.Store(preview->second.bytes);
    return WebService::Reply::Of(item.ToJson());
}
