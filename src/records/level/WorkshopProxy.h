#pragma once

#include <string>
#include <vector>

#include "engine/content/Fields.h"

class RecordArchive;

// How a level is listed in the workshop.
struct WorkshopProxy {
    std::string m_Id;
    std::string m_LeaderboardId;
    std::string m_Title;
    std::string m_Description;
    bool m_AutoPlay = false;
    std::vector<std::string> m_Tags;

    void SerializeBinary(RecordArchive& archive);
    FIELDS(WorkshopProxy)
};
