#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace engine
{

class Object;

// Names an object for the log, by its path and class: "Home/Shop: game::Shop". Services have only a class.
std::string DescribeObject(const Object& object);

} // namespace engine

// Logs to listeners and to stderr; thread-safe. A terminal only gets warnings and errors. An exception that a
// callback or task doesn't catch is logged as Kind::Exception, with the name of the callback or task, and the
// game continues.
namespace engine::Log
{

enum class Kind { Info, Warning, Error, Exception };

void Info(std::string_view text);
void Warning(std::string_view text);
void Error(std::string_view text);
void Exception(std::string_view text);

// Adds a listener, which is called with every message, on the thread that logs it and never concurrently.
// Releasing the returned pointer removes the listener.
[[nodiscard]] std::shared_ptr<void> AddListener(std::function<void(Kind, std::string_view text)> listener);

} // namespace engine::Log
