/*
 * Fills the upload's fields from raw values: texts are trimmed, the layout is zipped and the tags
 * are joined.
 */
#include "online/workshop/WorkshopUploadBody.h"

#include "foundation/CommaList.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsFormat.h"

// Members are initialised in the order of their declaration, so m_Payload must stay declared
// before m_PayloadHash, which reads it.
WorkshopUploadBody::WorkshopUploadBody(std::string_view title, std::string_view description, int budget,
                                       std::string resources, const std::vector<std::string>& tags,
                                       const engine::Bytes& payload, engine::Bytes preview)
    : m_Title(Utils::Trim(title)),
      m_Description(Utils::Trim(description)),
      m_Payload(Utils::ZipPayload(payload)),
      m_PayloadHash(Utils::MD5HashFor(m_Payload)),
      m_PayloadPreview(std::move(preview)),
      m_Tags(tags.empty() ? "none" : CommaList(tags)),
      m_BudgetMetaData(Utils::FormatCash(budget)),
      m_ResourcesMetaData(std::move(resources)) {}
