#pragma once

#include <string>

#include "engine/content/Fields.h"

// Where the game's services are, from content/online/addresses.json. Each ends in "/", and paths are appended
// to it. A request to one that is left empty fails like one without a network.
struct WebAddresses {
    FIELDS(WebAddresses)
    std::string m_Service;  // up to "v1/"
    std::string m_ContentEndpoint;
    std::string m_GallerySite;
    std::string m_StreamService;    // up to "v1/"
    std::string m_StreamDashboard;  // a whole address: the page where a streamer gets a key

    static WebAddresses& Get();  // read at the first call
};
