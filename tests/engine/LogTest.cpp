/*
 * Checks what listeners and stderr receive from Log: unchanged text, even with control characters,
 * format codes and invalid UTF-8, from several threads at once, and while a listener itself logs
 * or removes another. A listener stays registered as long as its shared_ptr lives.
 */
#include "engine/host/Log.h"
#include <gtest/gtest.h>
#include <thread>

namespace engine
{

static const std::string Text = "a \033 %s {0}\nb 错误 \xff";

TEST(LogTest, ListenersGetTheMessagesOfAllThreads)
{
    // Each thread writes one kind, so each counter is raised by a single thread and needs no lock.
    int counts[4]{};
    std::shared_ptr<void> listener = Log::AddListener([&](Log::Kind kind, std::string_view text) {
        EXPECT_EQ(text, Text);
        ++counts[int(kind)];
    });
    std::vector<std::thread> threads;
    for (auto write : {Log::Info, Log::Warning, Log::Error, Log::Exception})
        threads.emplace_back([=] {
            for (int i = 0; i < 200; ++i)
                write(Text);
        });
    for (std::thread& thread : threads)
        thread.join();
    listener.reset();
    Log::Error("unheard");
    for (int count : counts)
        EXPECT_EQ(count, 200);
}

TEST(LogTest, LinesStartWithTimeAndKind)
{
    testing::internal::CaptureStderr();
    Log::Warning(Text);
    std::string line = testing::internal::GetCapturedStderr();
    // The time ends in a dot and three digits; 4 skips both.
    EXPECT_EQ(line.substr(line.find('.') + 4), " warning   " + Text + "\n");
}

TEST(LogTest, ListenersMayLog)
{
    std::string heard;
    std::shared_ptr<void> listener = Log::AddListener([&](Log::Kind kind, std::string_view text) {
        heard += text;
        if (kind == Log::Kind::Error)
            Log::Info(",again");
    });
    Log::Error("once");
    EXPECT_EQ(heard, "once,again");
}

TEST(LogTest, ListenerMayRemoveAnother)
{
    std::string heard;
    std::shared_ptr<void> second;
    // Runs before the second listener's turn, so that one must be skipped within the same message.
    std::shared_ptr<void> first = Log::AddListener([&](Log::Kind, std::string_view) { second.reset(); });
    second = Log::AddListener([&](Log::Kind, std::string_view text) { heard += text; });
    Log::Info("late");
    EXPECT_EQ(heard, "");
}

} // namespace engine
