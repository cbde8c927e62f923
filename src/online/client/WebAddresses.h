#pragma once

#include <string>

#include "engine/content/Fields.h"

// Addresses of the game's web services, read from content/online/addresses.json. Each ends in "/", and paths
// are appended to it. Where an address is left empty, requests fail as if there were no network.
struct WebAddresses {
    FIELDS(WebAddresses)
    std::string m_Service;  // including "v1/"
    std::string m_ContentEndpoint;
    std::string m_GallerySite;
    std::string m_StreamService;    // including "v1/"
    std::string m_StreamDashboard;  // a complete address: the page where a streamer gets a key

    static WebAddresses& Get();  // the file is read at the first call
};
