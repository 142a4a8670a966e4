/*
 * Checks that ProtobufChannelCodec writes the expected bytes, reads back what it wrote and answers
 * bad frames with a known error text. Bytes and Field build frames by hand, also ones that Encode
 * refuses to produce, while RoundTrip sends a message through both directions. ErrorOf reduces
 * decoding to a text and lets exceptions of other types escape, so that a wrong type fails the
 * test.
 */
#include "sdk/core/channel/ProtobufChannelCodec.h"

#include "engine/values/Format.h"
#include <gtest/gtest.h>
#include <random>

namespace sdk
{
namespace
{

using namespace ProtobufChannelCodec;

KivoBytes Bytes(const std::string& text)
{
    return {text.begin(), text.end()};
}

template <class Message> Message RoundTrip(const Message& message)
{
    return std::get<Message>(Decode(Encode(message)));
}

// Encodes a length-delimited field.
KivoBytes Field(int number, const KivoBytes& content)
{
    // The tag fits in one byte up to field 15: 15 * 8 + 2 = 122.
    KivoBytes field{std::uint8_t(number * 8 + 2)};
    size_t size = content.size();
    // Writes the length seven bits at a time, lowest first, with the top bit set while more
    // follows: 300 gives 0xAC, 0x02.
    for (; size > 0x7F; size >>= 7)
        field.push_back(std::uint8_t(size | 0x80));
    field.push_back(std::uint8_t(size));
    field.insert(field.end(), content.begin(), content.end());
    return field;
}

// Decodes a frame. Returns the kind of error, or an empty string.
std::string ErrorOf(const KivoBytes& frame)
{
    try
    {
        Decode(frame);
        return "";
    }
    catch (const ProtobufChannelCodecException& error)
    {
        return error.what();
    }
}

TEST(ProtobufChannelCodecTest, EncodesTheExpectedBytes)
{
    using namespace std::string_literals;
    // The literal is split before ads, or its a would be read as another hex digit, and the s
    // suffix keeps the zero byte. The length 0x14 is 20: 12 bytes of method, 4 of id and 4 of
    // payload.
    EXPECT_EQ(Encode(RequestMessage{"ads.invoke", "u1", KivoMap()}),
              Bytes("\x0A\x14\x0A\x0A"
                    "ads.invoke\x12\x02u1\x1A\x02\x42\x00"s));
    // -1 takes ten bytes, as its 64 bits are sent in groups of seven: nine times 0xFF and a last
    // 0x01. The empty method is left out.
    EXPECT_EQ(Encode(NotifyMessage{"", -1}),
              Bytes("\x1A\x0D\x12\x0B\x18\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\x01"s));
    EXPECT_EQ(Encode(NotifyMessage{"", ""}), Bytes("\x1A\x04\x12\x02\x2A\x00"s));
    // Keys are ordered by UTF-16 unit: U+10000 starts with 0xD800 and so comes before U+E000,
    // although its UTF-8 bytes are greater.
    const auto sorted =
        RoundTrip(NotifyMessage{"", KivoMap{{"b", 1}, {"\uE000", 1}, {"a", 1}, {"\U00010000", 1}, {"B", 1}}});
    std::string keys;
    for (const auto& [key, value] : *sorted.Payload.If<KivoMap>())
        keys += key + " ";
    EXPECT_EQ(keys, "B a b \U00010000 \uE000 ");
    EXPECT_THROW(Encode(NotifyMessage{"\xFF", {}}), std::invalid_argument);
}

TEST(ProtobufChannelCodecTest, DecodesWhatItEncodes)
{
    const KivoValue all = KivoMap{{"null", {}},
                                  {"flag", false},
                                  {"least", std::numeric_limits<std::int64_t>::min()},
                                  {"real", -0.1},
                                  {"text", "水 \U0001F600"},
                                  {"bytes", KivoBytes{0, 255}},
                                  {"list", KivoList{KivoList(), KivoMap(), 1}},
                                  {"", "no name"}};
    const auto request = RoundTrip(RequestMessage{"a", "u7", all});
    EXPECT_EQ(request.Method, "a");
    EXPECT_EQ(request.Id, "u7");
    EXPECT_EQ(request.Payload, all);
    const ChannelError error{"code", "text", all};
    const auto response = RoundTrip(ResponseMessage{"a", "u7", {}, error});
    // A missing result differs from a null one: this response has none, while the null sent next
    // must come back as a present value.
    EXPECT_FALSE(response.Result);
    EXPECT_EQ(response.Error, error);
    EXPECT_EQ(RoundTrip(ResponseMessage{"a", "u7", KivoValue(), {}}).Result, KivoValue());
    EXPECT_EQ(RoundTrip(EventMessage{"a", "s", 1, StreamSignal::Error}).Signal, StreamSignal::Error);
    EXPECT_EQ(RoundTrip(StreamSubscribe{"a", "s", 1}).Payload, KivoValue(1));
    EXPECT_EQ(RoundTrip(StreamCancel{"a", "s"}).StreamId, "s");
}

TEST(ProtobufChannelCodecTest, ReportsInvalidFrames)
{
    using namespace std::string_literals;
    // A tag byte is field * 8 + wire type: 0x1A is field 3 with a length, 0x4A is field 9. Ten
    // bytes that all announce another are too long for a 64-bit varint. An empty message of a
    // known kind is valid.
    const std::pair<std::string, std::string> cases[]{
        {""s, "ChannelMessageKindNotSet"},
        {"\x4A\x00"s, "ChannelMessageKindNotSet"}, // an unknown message kind of a later version
        {"\x08\x01"s, "InvalidWireType: wireType=0"},
        {"\x1A\x05\x12"s, "Truncated"},
        {"\x1A\xFF\xFF\xFF\xFF\x0F"s, "Truncated"}, // a negative length
        {"\x1A\x0B\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\x01"s, "MalformedVarint"},
        {"\x1A\x03\x0A\x01\xFF"s, "InvalidUtf8"},
        {"\x1A\x01\x2B"s, "InvalidWireType: wireType=3"},
        {"\x1A\x00"s, ""}};
    for (const auto& [frame, error] : cases)
        EXPECT_EQ(ErrorOf(Bytes(frame)), error);

    EXPECT_TRUE(std::holds_alternative<NotifyMessage>(Decode(Bytes("\x0A\x00\x1A\x00"s)))); // last one wins
    // Field 11 in wire types 0, 1, 2 and 5. Each must be skipped by its exact size, or the method
    // m behind it would be misread.
    for (const std::string& ofLaterVersions :
         {"\x58\x05"s, "\x59\x01\x02\x03\x04\x05\x06\x07\x08"s, "\x5A\x01x"s, "\x5D\x01\x02\x03\x04"s})
        EXPECT_EQ(std::get<NotifyMessage>(Decode(Field(3, Bytes(ofLaterVersions + "\x0A\x01m")))).Method, "m")
            << int(ofLaterVersions[0]);
    // The value has field 2 and then field 3; the later one, the integer 5, wins.
    EXPECT_EQ(std::get<NotifyMessage>(Decode(Bytes("\x1A\x06\x12\x04\x10\x01\x18\x05"s))).Payload,
              KivoValue(5));
    EXPECT_EQ(std::get<EventMessage>(Decode(Bytes("\x22\x02\x20\x07"s))).Signal, StreamSignal::Item);
}

// Decoding is recursive, so its depth is limited to protect the stack.
TEST(ProtobufChannelCodecTest, NestingIsLimited)
{
    KivoValue value = 1;
    for (int level = 0; level < MaxNesting; ++level)
        value = KivoList{value};
    const KivoBytes deepest = Encode(NotifyMessage{"", value});
    EXPECT_EQ(std::get<NotifyMessage>(Decode(deepest)).Payload, value);
    EXPECT_THROW(Encode(NotifyMessage{"", KivoList{value}}), std::invalid_argument);

    // Built by hand, since Encode refuses such depth. Each round wraps the value in a list with
    // one item.
    KivoBytes deeper{0x08, 0x01};
    for (int level = 0; level < 1000; ++level)
        deeper = Field(7, Field(1, deeper));
    EXPECT_EQ(ErrorOf(Field(3, Field(2, deeper))), "Truncated: nested too deeply");
}

// Sets each byte of some frames to each value, once with no other damage and once with a second damaged byte.
// Together the frames have all fields. They are short, as exceptions are very slow with sanitizers.
TEST(ProtobufChannelCodecTest, DamagedFramesCauseNoCrash)
{
    std::mt19937 chance(5);
    const KivoMap payload{{"list", KivoList{-1, 2.5, "水", KivoBytes{1, 2}, true, {}}}};
    int readable = 0, damaged = 0;
    for (const KivoBytes& whole : {Encode(RequestMessage{"a", "u1", payload}),
                                   Encode(ResponseMessage{"a", "u1", 1, ChannelError{"b", "c", 2.5}}),
                                   Encode(EventMessage{"a", "s", 1, StreamSignal::Complete})})
        for (size_t at = 0; at < whole.size(); ++at)
        {
            // Each frame is one outer field with a length, so cutting anything off its end must
            // give an error.
            EXPECT_NE(ErrorOf({whole.data(), whole.data() + at}), "") << "truncated";
            for (int value = 0; value < 256; ++value)
                for (bool isDamagedTwice : {false, true})
                {
                    KivoBytes frame = whole;
                    if (isDamagedTwice)
                        frame[chance() % frame.size()] = std::uint8_t(chance());
                    // Written last, so that the second damage can't replace it when both hit the
                    // same byte.
                    frame[at] = std::uint8_t(value);
                    readable += ErrorOf(frame).empty();
                    ++damaged;
                }
        }
    EXPECT_GT(readable, damaged / 100); // enough frames pass the outer checks
    EXPECT_LT(readable, damaged * 9 / 10);
}

} // namespace
} // namespace sdk
