/*
 * Checks how KivoChannel matches requests with responses, delivers notifications and reports
 * failures, and when ChannelDiagnostics reports a stalled dispatch. Some tests run the channel
 * against a NativeHost with two handlers; others use the Bridge fake, where heard collects the
 * frames the channel sent and Say feeds frames back through the stored sink. Ask turns a call into
 * text, so results and errors are compared in the same way. Time moves through player.Wait, so
 * responses are read after a wait unless WaitFor or a failure completes the call.
 */
#include "sdk/core/channel/KivoChannel.h"

#include "engine/tasks/Clock.h"
#include "engine/values/Format.h"
#include "kit/Player.h"
#include "phone/NativeHost.h"
#include "sdk/core/channel/ChannelDiagnostics.h"
#include "sdk/core/channel/ProtobufChannelCodec.h"
#include "sdk/core/log/Log.h"
#include <gtest/gtest.h>

namespace sdk
{
namespace
{

// A fake native side that records messages and sends what the test tells it to.
struct Bridge : INativeBridge
{
    std::vector<ChannelMessage> heard;
    // Set by the channel's constructor through SetSink, so Say works only after a KivoChannel was
    // made on this bridge.
    std::function<void(const KivoBytes&)> sink;
    int resets = 0;

    void PostFrame(KivoBytes frame) override { heard.push_back(ProtobufChannelCodec::Decode(frame)); }
    void SetSink(std::function<void(const KivoBytes&)> to) override { sink = std::move(to); }
    void Reset() override { ++resets; }
    void Say(const ChannelMessage& message) { sink(ProtobufChannelCodec::Encode(message)); }
};

struct KivoChannelTest : testing::Test
{
    engine::Player player;
    std::shared_ptr<phone::NativeHost> host = std::make_shared<phone::NativeHost>();
    std::shared_ptr<Bridge> bridge = std::make_shared<Bridge>();

    KivoChannelTest()
    {
        host->AddHandler("echo", [](const KivoValue& payload) { return payload; });
        host->AddHandler("refuse", [](const KivoValue&) -> KivoValue {
            throw RemoteCallException({"busy", "not now", KivoValue(7)});
        });
    }

    // Returns the response, or the error message.
    static engine::Future<std::string> Ask(KivoChannel* channel, std::string method,
                                           KivoValue payload = KivoMap(),
                                           float timeout = KivoChannel::DefaultTimeout)
    {
        // The coroutine has its own copies of method and payload, as the caller's temporaries may
        // be gone when it resumes. The channel is a plain pointer and is not kept alive.
        try
        {
            const KivoValue answer = co_await channel->InvokeAsync(method, payload, timeout);
            co_return answer.ToText("null");
        }
        catch (const std::exception& error)
        {
            co_return error.what();
        }
    }
};

// Awaits each answer before sending the next request, so one frame per call adds up to 100. Calls
// sent together would share a frame.
engine::Future<long> FramesForHundred(KivoChannel* channel)
{
    const long begin = engine::Clock::FrameNumber();
    for (int i = 0; i < 100; ++i)
        co_await channel->InvokeAsync("echo", i);
    co_return engine::Clock::FrameNumber() - begin;
}

TEST_F(KivoChannelTest, ResponsesArriveInTheNextFrame)
{
    KivoChannel channel(host);
    auto first = Ask(&channel, "echo", 1), refused = Ask(&channel, "refuse"),
         unknown = Ask(&channel, "dance");
    auto second = Ask(&channel, "echo", KivoList{2, "b"});
    EXPECT_TRUE(first.Running());
    player.Wait(0.02f);
    EXPECT_EQ(first.Result(), "1");
    EXPECT_EQ(second.Result(), R"([2,"b"])");
    EXPECT_EQ(refused.Result(), "[busy] not now");
    EXPECT_EQ(unknown.Result(), "[not_implemented] this phone has no dance");

    auto now = Ask(&channel, "echo", 3); // WaitFor takes the response without a frame
    EXPECT_TRUE(channel.WaitFor(now));
    EXPECT_EQ(now.Result(), "3");
}

// Responses always arrive in the next frame, however fast the phone is, so that runs are reproducible.
TEST_F(KivoChannelTest, ChainedCallsTakeOneFrameEach)
{
    KivoChannel channel(host);
    auto frames = FramesForHundred(&channel);
    player.Wait(3);
    EXPECT_EQ(frames.Result(), 100);
}

TEST_F(KivoChannelTest, CallsFailWithoutANativeBridge)
{
    KivoChannel channel(nullptr);
    EXPECT_EQ(Ask(&channel, "echo").Result(), "channel transport not available: echo");

    // A SetSink that throws must look the same to callers as a null bridge: the constructor
    // survives it and each call fails with the same error.
    struct : Bridge
    {
        void SetSink(std::function<void(const KivoBytes&)>) override
        {
            throw std::runtime_error("no library");
        }
    } broken;
    // The empty deleter is needed because broken lives on the stack.
    KivoChannel other(std::shared_ptr<INativeBridge>(&broken, [](auto*) {}));
    EXPECT_EQ(Ask(&other, "echo").Result(), "channel transport not available: echo");
}

TEST_F(KivoChannelTest, TimeoutIsInGameTime)
{
    KivoChannel channel(bridge);
    auto late = Ask(&channel, "a", {}, 2);
    // While the game stands still, 5 s of waiting use up none of the 2 s timeout. At normal speed
    // the next 2.1 s do.
    engine::Clock::SetSpeed(0);
    player.Wait(5);
    EXPECT_TRUE(late.Running());
    engine::Clock::SetSpeed(1);
    player.Wait(2.1f);
    EXPECT_EQ(late.Result(), "channel invoke timed out: a");

    bridge->Say(ResponseMessage{"a", "u1", 1, {}}); // a late response is ignored
    auto next = Ask(&channel, "b");
    // heard[0] is the request that timed out, u1. Ids go on counting, so its late answer can't be
    // taken for the answer to u2.
    ASSERT_EQ(bridge->heard.size(), 2);
    EXPECT_EQ(std::get<RequestMessage>(bridge->heard[1]).Id, "u2");
    EXPECT_EQ(std::get<RequestMessage>(bridge->heard[1]).Payload, KivoValue(KivoMap()));
    bridge->Say(ResponseMessage{"b", "u2", {}, {}});
    player.Wait(0.1f);
    EXPECT_EQ(next.Result(), "null");
}

TEST_F(KivoChannelTest, OnlyTheLatestHandlerIsCalled)
{
    KivoChannel channel(host);
    std::string heard;
    auto handler = [&](std::string name) {
        return [&heard, name](const KivoValue& payload) {
            heard += name + payload.ToText();
            if (payload.ToInt() == 2)
                throw std::runtime_error("not that one");
        };
    };
    auto tell = [&](int number) {
        host->Notify("news", number);
        player.Wait(0.02f);
    };
    auto first = channel.OnNotify("news", handler("a"));
    tell(1);
    auto second = channel.OnNotify("news", handler("b"));
    // Releasing the first registration after b has replaced it must not remove b. So 1 goes to a,
    // 2 and 3 go to b, and 4 goes to nobody, as b is released by then.
    first = nullptr;
    tell(2); // an exception in a handler is only logged
    tell(3);
    second = nullptr;
    tell(4);
    EXPECT_EQ(heard, "a1b2b3");
}

TEST_F(KivoChannelTest, IncomingRequestsAreRefused)
{
    KivoChannel channel(bridge);
    bridge->sink({1, 2, 3}); // an invalid frame is dropped
    bridge->Say(RequestMessage{"x", "r7", {}});
    player.Wait(0.1f);
    // One message proves that the bad frame got no answer, while request r7 got an error at once
    // instead of being left to time out.
    ASSERT_EQ(bridge->heard.size(), 1);
    const auto& answer = std::get<ResponseMessage>(bridge->heard[0]);
    EXPECT_EQ(answer.Id, "r7");
    EXPECT_EQ(answer.Error, (ChannelError{"unhandled", "no handler registered for x", {}}));
}

engine::Future<std::string> AskAgain(KivoChannel* channel, engine::Future<std::string> first)
{
    const std::string error = co_await first;
    const std::string next = co_await KivoChannelTest::Ask(channel, "b");
    co_return error + ", " + next;
}

TEST_F(KivoChannelTest, PendingCallsFailOnDestruction)
{
    auto channel = std::make_unique<KivoChannel>(bridge);
    // b waits for an inner call to a. When destruction fails that call, AskAgain goes on and uses
    // the same channel, which must refuse the new request instead of adding it to the pending
    // ones.
    auto a = Ask(channel.get(), "a"), b = AskAgain(channel.get(), Ask(channel.get(), "a"));
    channel = nullptr;
    EXPECT_EQ(a.Result(), "KivoChannel disposed");
    EXPECT_EQ(b.Result(), "KivoChannel disposed, channel transport not available: b");
    EXPECT_EQ(bridge->resets, 1);
    bridge->Say(NotifyMessage{"late", {}}); // a bridge that isn't really reset harms nobody
}

TEST_F(KivoChannelTest, StallsAreLoggedAtIntervals)
{
    using namespace std::chrono_literals;
    ChannelDiagnostics diagnostics;
    const ChannelDiagnostics::Time begin;
    EXPECT_FALSE(diagnostics.ReportStallIfAny(begin + 1h));
    diagnostics.BeginDispatch("ads.event.relay", begin);
    EXPECT_FALSE(diagnostics.ReportStallIfAny(begin + 9s));
    // The first report is due somewhere after 9 s and by 12 s. The next one comes 30 s after that
    // report: 41 s is only 29 s later, 42 s is on time.
    EXPECT_TRUE(diagnostics.ReportStallIfAny(begin + 12s));
    EXPECT_FALSE(diagnostics.ReportStallIfAny(begin + 41s));
    EXPECT_TRUE(diagnostics.ReportStallIfAny(begin + 42s));
    diagnostics.EndDispatch(begin + 43s);
    EXPECT_FALSE(diagnostics.ReportStallIfAny(begin + 1h));
}

} // namespace
} // namespace sdk
