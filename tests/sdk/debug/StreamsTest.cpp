#include "sdk/debug/rpc/Streams.h"

#include "engine/core/Format.h"
#include <gtest/gtest.h>

namespace sdk
{

TEST(StreamsTest, ASubscriptionLastsAsLongAsItIsKept)
{
    std::string said;
    auto say = [&](int value) { said += std::to_string(value) + " "; };
    BehaviorStream<int> stream(1);
    StreamSubscription first = stream.Subscribe(say), second = stream.Subscribe(say);
    stream.Emit(2);
    first.reset();
    stream.Emit(3);
    EXPECT_EQ(said, "1 1 2 2 3 ");

    EventStream<int> events;
    events.Emit(4);
    StreamSubscription third = events.Subscribe(say);
    events.Emit(5);
    EXPECT_EQ(said, "1 1 2 2 3 5 ");
}

} // namespace sdk
