/*
 * Runs one replay tile through its states: hidden, loading, or showing an entry. Each change of
 * state goes through ClearItem, which drops the listener and the traces of the old entry.
 * SetDisplayedItem then fills in the texts and shows the preview, at once if it's loaded,
 * otherwise through the entry's event. The tile also owns the texture into which
 * GalleryThumbnailPlayer plays the video.
 */
#include "ui/online/gallery/GallerySlot.h"

#include <algorithm>
#include <chrono>

#include "engine/content/FieldValues.h"
#include "engine/core/DateText.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/RawImage.h"
#include "foundation/LocalizeTime.h"
#include "foundation/ParseNumber.h"
#include "foundation/utils/UtilsFormat.h"
#include "input/PointerEvents.h"
#include "online/gallery/Gallery.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/online/common/WebPanelHelpers.h"

FIELDS_OF(GallerySlot, m_CopyIdToClipoardButton, m_LoadingNode, m_ContentNode, m_RawImage, m_PointerEvents,
          m_Progress, m_Border, m_PreviewLoadingAnim, m_VideoLoadingAnim, m_LevelNameText, m_DateText,
          m_BudgetText, m_WinIcon, m_LoseIcon, m_BreaksIcon, Optional, m_LevelNameTextSystemFont)

namespace {

// Removes the part before the first dash from `text`, and returns it.
std::string_view TakeDatePart(std::string_view& text) {
    // From "2021-03-05" this takes "2021" and leaves "03-05". The last part has no dash after it,
    // so the length to remove is limited to what is left.
    const std::string_view part = text.substr(0, text.find('-'));
    text.remove_prefix(std::min(part.size() + 1, text.size()));
    return part;
}

bool IsDigits(std::string_view text, size_t minLength, size_t maxLength) {
    // Signs and spaces are refused as well, so the text can be parsed as a plain number.
    return text.size() >= minLength && text.size() <= maxLength &&
           text.find_first_not_of("0123456789") == std::string_view::npos;
}

}  // namespace

void GallerySlot::Created() {
    Connect(*m_CopyIdToClipoardButton, this, &GallerySlot::OnCopyToClipboard);
    SetShown(*m_CopyIdToClipoardButton, false);  // this edition doesn't offer it
}

void GallerySlot::Enabled() {
    m_PointerEvents->RegisterOnHoverChangeDelegate([this](bool hover) { OnHoverChange(hover); });
}

void GallerySlot::Destroyed() {
    // The entry is shared and can outlive the tile, so its event mustn't keep a listener that
    // points here.
    if (m_GalleryItem) m_GalleryItem->EventPreviewLoaded.RemoveOf(this);
    m_GalleryItem = nullptr;
    m_RenderTexture = nullptr;
}

void GallerySlot::SetLoading() {
    ClearItem();
    ShowNode(true);
}

void GallerySlot::SetHidden() {
    ClearItem();
    Object().SetActive(false);
}

void GallerySlot::SetDisplayedItem(const Entry& item) {
    // Showing the same entry again changes nothing, so a playing video and its progress are kept.
    if (item == m_GalleryItem) return;
    ClearItem();
    ShowNode(false);
    m_GalleryItem = item;
    m_Result = item->result == "win" ? GallerySlotResult::WIN : GallerySlotResult::FAIL;
    UpdateFooter();
    AllocateRenderTexture();
    if (item->previewTexture) return OnEventPreviewLoaded();
    // The listener is added before the load starts, so the event can't be missed.
    item->EventPreviewLoaded.Add(this, [this] { OnEventPreviewLoaded(); });
    item->AsyncLoadPreviewTexture();
    // Read after the call, so the animation appears only if a load is really under way.
    m_PreviewLoadingAnim->SetActive(item->loadingPreviewTexture);
}

void GallerySlot::ClearItem() {
    if (m_GalleryItem) m_GalleryItem->EventPreviewLoaded.RemoveOf(this);
    m_GalleryItem = nullptr;
    // The next entry's video has to start at its beginning, not where this one was left.
    m_FrameIndex = 0;
    // This also tells GalleryThumbnailPlayer that the render texture holds no frame of the next
    // entry. It then fills the texture with the new preview before playing.
    m_RawImage->m_Texture = nullptr;
    m_RawImage->SetEnabled(false);
    m_PreviewLoadingAnim->SetActive(false);
    SetProgress(0.0f);
    ShowVideoLoadingAnim(false);
    SetHovered(false);
}

void GallerySlot::ShowNode(bool isLoading) {
    Object().SetActive(true);
    m_LoadingNode->SetActive(isLoading);
    m_ContentNode->SetActive(!isLoading);
}

void GallerySlot::UpdateFooter() {
    if (!m_GalleryItem) return;
    GameUI::SetAndEnableText(*m_LevelNameText, m_LevelNameTextSystemFont, m_GalleryItem->GetLevelName());
    m_BudgetText->SetText(Utils::FormatCash(m_GalleryItem->budget_used));
    m_DateText->SetText(FormatDate(m_GalleryItem->createdAt));
    SetShown(*m_WinIcon, m_Result == GallerySlotResult::WIN);
    SetShown(*m_LoseIcon, false);  // not used in this edition
    SetShown(*m_BreaksIcon, HasBreaks());
}

void GallerySlot::AllocateRenderTexture() {
    // Created with the first entry and then kept, so a tile that never shows one needs no texture.
    if (m_RenderTexture) return;
    m_RenderTexture =
        std::make_shared<engine::Texture>(Gallery::VIDEO_PREVIEW_WIDTH, Gallery::VIDEO_PREVIEW_HEIGHT);
    m_RenderTexture->hasMipmaps = true;
}

void GallerySlot::OnEventPreviewLoaded() {
    m_PreviewLoadingAnim->SetActive(false);
    m_RawImage->m_Texture = PreviewTexture();
    // The image stays off if no texture came, for example after a failed load.
    m_RawImage->SetEnabled(HasTexture());
}

std::shared_ptr<const engine::Texture> GallerySlot::PreviewTexture() const {
    return m_GalleryItem ? m_GalleryItem->previewTexture : nullptr;
}

bool GallerySlot::HasTexture() const {
    return m_RawImage->m_Texture != nullptr;
}

bool GallerySlot::HasBreaks() const {
    // A stress of 100 percent means that something broke.
    return m_GalleryItem && m_GalleryItem->maxStress == 100.0f;
}

bool GallerySlot::IsPointerOverButton() const {
    return m_CopyIdToClipoardButton->IsHovered();
}

void GallerySlot::SetHovered(bool hovered) {
    m_Border->SetEnabled(hovered);
}

void GallerySlot::ShowVideoLoadingAnim(bool show) {
    m_VideoLoadingAnim->SetActive(show);
}

void GallerySlot::SetProgress(float progress) {
    m_Progress->m_Fill = std::clamp(progress, 0.0f, 1.0f);
}

void GallerySlot::OnCopyToClipboard() {
    if (!m_GalleryItem) return;
    CopyWithSound(m_GalleryItem->id);
}

// Cuts off the time at the "T", splits the rest at the dashes, and lets the localized format write
// the date. If the digits make no real date, the parts are joined by hand: "2021-02-30" becomes
// "Feb-30-21", and a month that isn't a number gives "Err".
std::string GallerySlot::FormatDate(std::string_view createdAt) {
    std::string_view date = createdAt.substr(0, createdAt.find('T'));
    const std::string_view year = TakeDatePart(date);
    const std::string_view monthText = TakeDatePart(date);
    const std::string_view day = TakeDatePart(date);
    if (!IsDigits(year, 4, 4) || !IsDigits(day, 1, 2)) return {};
    // A month that can't be read becomes 0, which makes the date invalid below and leads to "Err".
    const int month = IsDigits(monthText, 1, 2) ? ParseWholeNumber(monthText).value_or(0) : 0;
    const std::chrono::year_month_day parsed{std::chrono::year(ParseWholeNumber(year).value_or(0)),
                                             std::chrono::month(month),
                                             std::chrono::day(ParseWholeNumber(day).value_or(0))};
    // substr(2) is fine here, because the year was checked to have four digits.
    if (!parsed.ok())
        return std::string(MonthToString(month)) + "-" + std::string(day) + "-" + std::string(year.substr(2));
    // For 2021-03-05 this is 18691 days, or 1614902400 seconds. The engine counts ticks from an
    // earlier start, so its value for 1970 is added.
    const std::chrono::seconds since1970 = std::chrono::sys_days(parsed).time_since_epoch();
    return Localize::GetDate("DATE_SHARED", engine::TicksAt1970 + since1970.count() * engine::TicksPerSecond);
}

std::string_view GallerySlot::MonthToString(int month) {
    constexpr std::string_view Names[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                          "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    // The range is checked before the array is read, since the month can be 0 or up to 99.
    return month >= 1 && month <= 12 ? Names[month - 1] : "Err";
}
