#include "game/flow/GameLogic.h"

namespace game
{

GameLogic::GameLogic() = default;

} // namespace game
