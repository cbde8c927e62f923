// The field lists of the panels here that have no source of their own yet.

#include "engine/content/FieldValues.h"
#include "ui/build/help/Panel_CampaignTutorial.h"

FIELDS_OF(Panel_CampaignTutorial)
