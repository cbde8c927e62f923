#include "ui/online/campaigns/Panel_WorkshopCampaignPickLevel.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(Panel_WorkshopCampaignPickLevel)
