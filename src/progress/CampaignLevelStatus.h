#pragma once

// The grade of a level, from worst to best. Once reached, a grade is never lost. The numeric values are
// stored in profiles.
enum class CampaignLevelStatus : int { NONE, PASS, UNDER_BUDGET, UNDER_BUDGET_NO_BREAKS };
