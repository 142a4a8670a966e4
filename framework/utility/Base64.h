#pragma once

#include <string>

namespace game::Utility::Base64
{

std::string Encode(const std::string& bytes); // on one line

} // namespace game::Utility::Base64
