/*
 * Loads the service addresses once, at first use, and falls back to empty ones if the asset can't
 * be loaded.
 */
#include "online/client/WebAddresses.h"

#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"

FIELDS_OF(WebAddresses, m_Service, m_ContentEndpoint, m_GallerySite, m_StreamService, m_StreamDashboard)

WebAddresses& WebAddresses::Get() {
    static WebAddresses addresses = [] {
        const auto shipped = engine::LoadAsset<WebAddresses>("online/addresses");
        return shipped ? *shipped : WebAddresses();
    }();
    return addresses;
}
