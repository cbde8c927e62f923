/*
 * Keeps a slot's numbers and texts in step: each setter stores its value and rewrites the label,
 * and setting a rank removes the no-rank mark.
 */
#include "ui/online/rankings/RankSlot.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "foundation/utils/UtilsFormat.h"

FIELDS_OF(RankSlot, m_LevelNumberText, m_RankText, m_PercentileText, m_NoRankMark)

void RankSlot::Set(int rank, int percentile) {
    SetRank(rank);
    SetPercentile(percentile);
}

void RankSlot::SetRank(int rank) {
    m_Rank = rank;
    m_RankText->SetText("#" + Utils::FormatIntegerWithCommas(rank));
    m_NoRankMark->SetActive(false);
}

void RankSlot::SetPercentile(int percentile) {
    m_Percentile = percentile;
    m_PercentileText->SetText(std::to_string(percentile) + "%");
}

void RankSlot::Clear() {
    // Zero stands for no rank, so a comparison by maximum lets any real rank win.
    m_Rank = m_Percentile = 0;
    m_RankText->SetText("");
    m_PercentileText->SetText("");
    m_NoRankMark->SetActive(true);
}
