#pragma once

// How well a level was solved. It only ever rises; the numbers are stored in profiles.
enum class CampaignLevelStatus : int { NONE, PASS, UNDER_BUDGET, UNDER_BUDGET_NO_BREAKS };
