#include "ui/online/campaigns/WorkshopCampaignSlotGrid.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(WorkshopCampaignSlotGrid)
