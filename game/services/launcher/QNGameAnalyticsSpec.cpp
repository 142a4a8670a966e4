#include "game/services/launcher/QNGameAnalyticsSpec.h"

namespace game
{

// The further a player has come, the fewer levels are worth a report.
QNGameAnalyticsSpec::QNGameAnalyticsSpec()
{
    for (int level = 1; level <= 100; level += level < 10 ? 1 : level < 50 ? 5 : 10)
        _attributionEvents.push_back("level_end_success_" + std::to_string(level));
}

} // namespace game
