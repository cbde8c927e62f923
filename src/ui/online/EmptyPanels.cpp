// The field lists of the panels here that have no source of their own yet.

#include "engine/content/FieldValues.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/Button.h"
#include "ui/online/campaigns/Panel_WorkshopCampaign.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignComplete.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignItem.h"
#include "ui/online/campaigns/Panel_WorkshopMyCampaigns.h"

FIELDS_OF(Panel_WorkshopCampaign, m_WorkshopMyCampaignsPanel)
FIELDS_OF(Panel_WorkshopCampaignComplete)
FIELDS_OF(Panel_WorkshopCampaignItem)
FIELDS_OF(Panel_WorkshopMyCampaigns, m_MyCampaignsParent)
