/*
 * Reads and writes the workshop entry, which levels have since version 15.
 */
#include "records/level/WorkshopProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void WorkshopProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Id);
    // Therefore only files of version 15 lack this id.
    if (archive.Since(16)) archive(m_LeaderboardId);
    archive(m_Title, m_Description, m_AutoPlay, m_Tags);
}

FIELDS_OF(WorkshopProxy, m_Id, m_LeaderboardId, m_Title, m_Description, m_AutoPlay, m_Tags)
