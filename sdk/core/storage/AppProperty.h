#pragma once

#include <string>

// The SDK's own small facts, kept between starts.
namespace sdk::AppProperty
{

bool GetBool(const std::string& name, bool otherwise);
std::string GetString(const std::string& name, const std::string& otherwise);

void SetBool(const std::string& name, bool value);
void SetString(const std::string& name, const std::string& value);

} // namespace sdk::AppProperty
