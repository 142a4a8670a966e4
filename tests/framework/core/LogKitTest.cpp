#include "framework/core/LogKit.h"

#include <gtest/gtest.h>
#include <stdexcept>

namespace game
{
namespace
{

TEST(LogKitTest, MasksSecrets)
{
    struct Diary : ILogger
    {
        std::string text;

        void Log(const std::string& msg) override { text += msg; }
        void Warning(const std::string& msg) override { text += msg; }
        void Error(const std::string& msg) override { text += msg; }
        void Exception(const std::exception& exception) override { text += exception.what(); }
    };
    auto diary = std::make_shared<Diary>();
    LogKit::SetLogger(diary);
    const std::string message = "from http://ann:frog@pond;";
    LogKit::I(message), LogKit::W(message), LogKit::E(message);
    LogKit::Exception(std::runtime_error(message));
    LogKit::SetLogger(nullptr);
    EXPECT_EQ(diary->text,
              "from http://***@pond;from http://***@pond;from http://***@pond;from http://***@pond;");
}

} // namespace
} // namespace game
