/*
 * Turns a change of a virtual currency into analytics events. Both log functions build one shared
 * parameter map and pass it to KivoAnalytics, and spending adds a second event that goes to
 * Facebook only.
 */
#include "sdk/core/analytics/VirtualCurrency.h"

#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/start/KivoSdk.h"

namespace sdk
{

static KivoMap ParametersOf(const VirtualCurrencyChange& change)
{
    std::string level = change.LevelName;
    // The game is asked only if the caller gave no level. If it gives none either, the text stays
    // empty and ValueOrUnknown deals with it below.
    if (level.empty())
        KivoSdk::UseDelegate(&IKivoSdkProtocol::GameAttributeDelegate, "LevelName failed",
                             [&](IGameAttributeDelegate& game) { level = game.LevelName(); });
    return {{"virtual_currency_name", ValueOrUnknown(change.CurrencyName)},
            {"value", change.Value},
            {"balance", change.Balance},
            {"item_category", ValueOrUnknown(change.ItemCategory)},
            {"item_name", ValueOrUnknown(change.ItemName)},
            {"scene", ValueOrUnknown(change.Scene)},
            {"level_name", ValueOrUnknown(level)}};
}

void LogSpendCredits(const VirtualCurrencyChange& change)
{
    KivoAnalytics& analytics = KivoAnalytics::Instance();
    analytics.LogEvent("spend_virtual_currency", ParametersOf(change));
    // Unlike ParametersOf, this passes the texts as they are, even if empty, and leaves out the
    // amount.
    analytics.LogEvent("fb_mobile_spent_credits",
                       {{"fb_content_type", change.ItemCategory},
                        {"fb_content_id", change.ItemName},
                        {"fb_content", change.Scene}},
                       {.Capabilities = AnalyticsCapabilities{AnalyticsCapabilities::Facebook}});
}

void LogEarnVirtualCurrency(const VirtualCurrencyChange& change)
{
    KivoAnalytics::Instance().LogEvent("earn_virtual_currency", ParametersOf(change));
}

} // namespace sdk
