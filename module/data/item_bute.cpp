#include "data/item_bute.h"

#include <span>

int GetPeriodMaxUseCount(const ItemBute* item, std::string_view saleCode) {
    if (!item) return 0;
    const std::size_t count = std::min<std::size_t>(item->PeriodCount, ItemBute::kMaxPeriods);
    for (const ItemButePeriod& period : std::span(item->Periods).first(count)) {
        if (period.ItemID == saleCode) return period.MaxUseCount;
    }
    return 0;
}
