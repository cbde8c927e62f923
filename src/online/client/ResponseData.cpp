#include "online/client/ResponseData.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(ResponseData::LeaderboardRankAndScore, rank, score, did_break)
