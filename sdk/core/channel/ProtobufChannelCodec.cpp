/*
 * Converts channel messages to and from the Protocol Buffers wire format. Encoding works from the
 * inside out: each nested part is written to its own buffer, as its length must precede it.
 * Decoding works from the outside in: a ProtoReader for a frame hands out smaller readers for its
 * parts, and no part is read past its own end. The field numbers in the Encoded functions and in
 * their Read counterparts must agree, and the order of the alternatives in ChannelMessage is part
 * of the format too.
 */
#include "sdk/core/channel/ProtobufChannelCodec.h"

#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include <algorithm>
#include <bit>
#include <cstring>

namespace sdk
{

using enum ProtobufChannelCodecErrorKind;

ProtobufChannelCodecException::ProtobufChannelCodecException(ProtobufChannelCodecErrorKind kind,
                                                             const std::string& detail)
    : std::runtime_error(engine::ToText(kind) + (detail.empty() ? "" : ": " + detail)), Kind(kind)
{
}

// ---------------------------------------------------------------- encoding

namespace
{
// Appends fields to a buffer. Each starts with a tag, the field number times 8 plus the wire type:
// 0 for a varint, 1 for eight bytes, 2 for a length and that many bytes. Field 5 as text thus
// starts with 5 * 8 + 2 = 42.
struct ProtoWriter
{
    KivoBytes bytes;

    void Varint(std::uint64_t value)
    {
        // Writes seven bits per byte, lowest first; the top bit says that more follow. 300 becomes
        // 0xAC 0x02: its low seven bits 0x2C with the top bit set, then 300 >> 7 = 2.
        for (; value > 0x7F; value >>= 7)
            bytes.push_back(std::uint8_t(value | 0x80));
        bytes.push_back(std::uint8_t(value));
    }
    void Number(int field, std::uint64_t value)
    {
        Varint(field * 8);
        Varint(value);
    }
    template <class Content> void Field(int field, const Content& content)
    {
        Varint(field * 8 + 2);
        Varint(content.size());
        bytes.insert(bytes.end(), content.begin(), content.end());
    }
    void Text(int field, const std::string& text)
    {
        // Checked here because the reader rejects a whole frame for one invalid text. Plain bytes
        // and nested messages go through Field directly, without this check.
        if (!engine::IsUtf8(text))
            throw std::invalid_argument("a text for the channel is not valid UTF-8");
        Field(field, text);
    }
    void NonEmptyText(int field, const std::string& text)
    {
        // An empty text is left out; the reader then keeps the empty string that its member starts
        // with.
        if (!text.empty())
            Text(field, text);
    }
    void Real(int field, double value)
    {
        Varint(field * 8 + 1);
        const auto bits = std::bit_cast<std::uint64_t>(value);
        // Shifting yields the lowest byte first on any CPU. 1.0 becomes six zero bytes, then 0xF0
        // 0x3F.
        for (int i = 0; i < 8; ++i)
            bytes.push_back(std::uint8_t(bits >> 8 * i));
    }
};
} // namespace

// Declared ahead because values, lists and maps encode each other recursively.
static KivoBytes Encoded(const KivoValue& value, int level);

static KivoBytes Encoded(const KivoList& list, int level)
{
    ProtoWriter items;
    for (const KivoValue& item : list)
        items.Field(1, Encoded(item, level));
    return items.bytes;
}

// Keys are sorted by UTF-16 code units, where surrogate pairs (from U+10000 on) come before U+E000. Changes
// the UTF-8 lead bytes so that comparing bytes gives the same order.
static std::string SortKey(std::string key)
{
    // U+E000 starts with 0xEE, which becomes 0xF3, and U+10000 starts with 0xF0, which becomes
    // 0xEE and so sorts first. Continuation bytes are below 0xC0 and stay as they are. The result
    // serves only for comparison and is never written.
    for (char& letter : key)
        if (const auto byte = (unsigned char)letter; byte >= 0xEE)
            letter = char(byte >= 0xF0 ? byte - 2 : byte + 5);
    return key;
}

static KivoBytes Encoded(const KivoMap& map, int level)
{
    // Sorts pointers, so no entry is copied. The order of the output then doesn't depend on the
    // order in which the map keeps its entries.
    std::vector<const KivoMap::Entry*> sorted;
    for (const KivoMap::Entry& entry : map)
        sorted.push_back(&entry);
    std::ranges::sort(sorted, {}, [](const auto* entry) { return SortKey(entry->first); });
    ProtoWriter entries;
    for (const KivoMap::Entry* entry : sorted)
    {
        ProtoWriter one;
        one.NonEmptyText(1, entry->first);
        one.Field(2, Encoded(entry->second, level));
        entries.Field(1, one.bytes);
    }
    return entries.bytes;
}

static KivoBytes Encoded(const KivoValue& value, int level = 0)
{
    // The outermost value has level 0, and each list or map around a value adds one. The limit
    // also bounds the recursion.
    if (level > ProtobufChannelCodec::MaxNesting)
        throw std::invalid_argument("a value for the channel is nested too deeply");
    ProtoWriter to;
    // The field number tells the reader the type. A negative whole number is written as its
    // unsigned 64-bit pattern, so -1 takes ten bytes. A value of none of these types is written as
    // field 1, which reads as null.
    if (const auto* flag = value.If<bool>())
        to.Number(2, *flag);
    else if (const auto* whole = value.If<std::int64_t>())
        to.Number(3, std::uint64_t(*whole));
    else if (const auto* real = value.If<double>())
        to.Real(4, *real);
    else if (const auto* text = value.If<std::string>())
        to.Text(5, *text);
    else if (const auto* bytes = value.If<KivoBytes>())
        to.Field(6, *bytes);
    else if (const auto* list = value.If<KivoList>())
        to.Field(7, Encoded(*list, level + 1));
    else if (const auto* map = value.If<KivoMap>())
        to.Field(8, Encoded(*map, level + 1));
    else
        to.Number(1, 1);
    return to.bytes;
}

static KivoBytes Encoded(const ChannelError& error)
{
    ProtoWriter to;
    to.NonEmptyText(1, error.Code);
    to.NonEmptyText(2, error.Message);
    if (error.Data)
        to.Field(3, Encoded(*error.Data));
    return to.bytes;
}

template <class Message> static KivoBytes Encoded(const Message& it)
{
    ProtoWriter to;
    to.NonEmptyText(1, it.Method);
    // The members that a message type has decide what is written. Field 2 is the id of a call or
    // stream; a notification has neither, so its payload moves up from 3 to 2.
    if constexpr (requires { it.Id; })
        to.NonEmptyText(2, it.Id);
    if constexpr (requires { it.StreamId; })
        to.NonEmptyText(2, it.StreamId);
    if constexpr (requires { it.Payload; })
        to.Field(std::is_same_v<Message, NotifyMessage> ? 2 : 3, Encoded(it.Payload));
    if constexpr (requires { it.Signal; })
        if (it.Signal != StreamSignal::Item)
            to.Number(4, int(it.Signal));
    if constexpr (requires { it.Result; })
    {
        // A result that is present but null still writes field 3, so the reader can tell it from a
        // missing result.
        if (it.Result)
            to.Field(3, Encoded(*it.Result));
        if (it.Error)
            to.Field(4, Encoded(*it.Error));
    }
    return to.bytes;
}

KivoBytes ProtobufChannelCodec::Encode(const ChannelMessage& message)
{
    ProtoWriter frame;
    // The field number is the index of the alternative plus one, which ReadKind reverses.
    // Reordering the alternatives would change the format.
    std::visit([&](const auto& it) { frame.Field(int(message.index()) + 1, Encoded(it)); }, message);
    return frame.bytes;
}

// ---------------------------------------------------------------- decoding

namespace
{
// Reads the fields of one message. It only points into the frame, which must outlive it and all
// readers taken from it. After Next has returned true, the content must be read or skipped exactly
// once, or the next tag is read from the wrong place.
struct ProtoReader
{
    const std::uint8_t *at, *end;
    std::uint32_t field = 0;
    int wire = 0;

    bool Next()
    {
        if (at == end)
            return false;
        const std::uint64_t tag = Varint();
        field = std::uint32_t(tag >> 3), wire = int(tag & 7);
        return true;
    }
    std::uint64_t Varint()
    {
        std::uint64_t value = 0;
        // Ten bytes at most, with shifts from 0 to 63, enough for 64 bits. 0xAC 0x02 gives 0x2C +
        // (2 << 7) = 44 + 256 = 300. If the tenth byte still announces another, the number is
        // malformed.
        for (int shift = 0; shift < 70; shift += 7)
        {
            if (at == end)
                throw ProtobufChannelCodecException(Truncated);
            value |= std::uint64_t(*at & 0x7F) << shift;
            if (!(*at++ & 0x80))
                return value;
        }
        throw ProtobufChannelCodecException(MalformedVarint);
    }
    void Expect(int kind) const
    {
        if (wire != kind)
            throw ProtobufChannelCodecException(InvalidWireType, "wireType=" + std::to_string(wire));
    }
    ProtoReader Part(std::uint32_t length)
    {
        // Compares the length with what is left before moving, so `at` never passes `end`.
        if (length > size_t(end - at))
            throw ProtobufChannelCodecException(Truncated);
        at += length;
        return {at - length, at};
    }

    // The comma operator checks the wire type first, so a mismatch throws before any content is
    // consumed.
    std::uint64_t Number() { return Expect(0), Varint(); }
    ProtoReader Message() { return Expect(2), Part(std::uint32_t(Varint())); }
    double Real()
    {
        Expect(1);
        const ProtoReader part = Part(8);
        std::uint64_t bits = 0;
        for (int i = 0; i < 8; ++i)
            bits |= std::uint64_t(part.at[i]) << 8 * i;
        return std::bit_cast<double>(bits);
    }
    std::string Text()
    {
        const ProtoReader part = Message();
        std::string text(part.at, part.end);
        if (!engine::IsUtf8(text))
            throw ProtobufChannelCodecException(InvalidUtf8);
        return text;
    }
    void Skip()
    {
        // Lets unknown fields pass, so a sender may add some. Wire types other than 0, 1, 2 and 5
        // end up in Message, where Expect throws, as their length is unknown.
        if (wire == 0)
            Varint();
        else if (wire == 1 || wire == 5)
            Part(wire == 1 ? 8 : 4);
        else
            Message();
    }
};
} // namespace

static KivoValue ReadValue(ProtoReader from, int level = 0);

static KivoList ReadList(ProtoReader from, int level)
{
    KivoList list;
    while (from.Next())
        if (from.field == 1)
            list.push_back(ReadValue(from.Message(), level));
        else
            from.Skip();
    return list;
}

static KivoMap::Entry ReadEntry(ProtoReader from, int level)
{
    // A missing key stays empty, which matches the writer leaving out empty keys. If a field is
    // repeated, the last one counts.
    KivoMap::Entry entry;
    while (from.Next())
        if (from.field == 1)
            entry.first = from.Text();
        else if (from.field == 2)
            entry.second = ReadValue(from.Message(), level);
        else
            from.Skip();
    return entry;
}

static KivoMap ReadMap(ProtoReader from, int level)
{
    std::vector<KivoMap::Entry> entries;
    while (from.Next())
        if (from.field == 1)
            entries.push_back(ReadEntry(from.Message(), level));
        else
            from.Skip();
    return KivoMap(std::move(entries));
}

static KivoValue ReadValue(ProtoReader from, int level)
{
    // The same limit as in Encoded, so whatever that accepts can be read back. It also keeps a
    // deeply nested frame from exhausting the stack.
    if (level > ProtobufChannelCodec::MaxNesting)
        throw ProtobufChannelCodecException(Truncated, "nested too deeply");
    KivoValue value;
    while (from.Next())
        switch (from.field)
        {
        case 1:
            // The number is read only to get past it; the field's presence alone means null.
            from.Number(), value = {};
            break;
        case 2:
            value = from.Number() != 0;
            break;
        case 3:
            value = std::int64_t(from.Number());
            break;
        case 4:
            value = from.Real();
            break;
        case 5:
            value = from.Text();
            break;
        case 6: {
            const ProtoReader part = from.Message();
            value = KivoBytes(part.at, part.end);
            break;
        }
        case 7:
            value = ReadList(from.Message(), level + 1);
            break;
        case 8:
            value = ReadMap(from.Message(), level + 1);
            break;
        default:
            from.Skip();
        }
    return value;
}

static ChannelError ReadError(ProtoReader from)
{
    ChannelError error;
    while (from.Next())
        if (from.field == 1)
            error.Code = from.Text();
        else if (from.field == 2)
            error.Message = from.Text();
        else if (from.field == 3)
            error.Data = ReadValue(from.Message());
        else
            from.Skip();
    return error;
}

static StreamSignal ReadSignal(ProtoReader& from)
{
    // Takes the reader by reference, as the caller's position must advance. Numbers above Error,
    // including negative ones, which turn into large unsigned ones, become Item.
    const auto number = std::uint32_t(from.Number());
    return number <= std::uint32_t(StreamSignal::Error) ? StreamSignal(number) : StreamSignal::Item;
}

// Reads the current field into its member. Returns false if the message has no such field.
template <class Message> static bool ReadField(ProtoReader& from, Message& it)
{
    if (from.field == 1)
        return it.Method = from.Text(), true;
    if constexpr (requires { it.Payload; })
        if (from.field == (std::is_same_v<Message, NotifyMessage> ? 2 : 3))
            return it.Payload = ReadValue(from.Message()), true;
    if constexpr (requires { it.Id; })
        if (from.field == 2)
            return it.Id = from.Text(), true;
    if constexpr (requires { it.StreamId; })
        if (from.field == 2)
            return it.StreamId = from.Text(), true;
    if constexpr (requires { it.Signal; })
        if (from.field == 4)
            return it.Signal = ReadSignal(from), true;
    if constexpr (requires { it.Result; })
    {
        if (from.field == 3)
            return it.Result = ReadValue(from.Message()), true;
        if (from.field == 4)
            return it.Error = ReadError(from.Message()), true;
    }
    return false;
}

template <class Message> static Message ReadMessage(ProtoReader from)
{
    Message it;
    // A false result means that nothing was consumed yet, so the field must be skipped here.
    while (from.Next())
        if (!ReadField(from, it))
            from.Skip();
    return it;
}

template <size_t Kind = 0>
static void ReadKind(std::uint32_t field, ProtoReader from, std::optional<ChannelMessage>& message)
{
    if constexpr (Kind < std::variant_size_v<ChannelMessage>)
    {
        // Turns the field number, known only at run time, into a type by trying one alternative
        // after another: 2 fails for Kind 0 and matches Kind 1. If none matches, `message` keeps
        // its value.
        if (field == Kind + 1)
            message = ReadMessage<std::variant_alternative_t<Kind, ChannelMessage>>(from);
        else
            ReadKind<Kind + 1>(field, from, message);
    }
}

ChannelMessage ProtobufChannelCodec::Decode(const KivoBytes& frame)
{
    std::optional<ChannelMessage> message;
    for (ProtoReader from{frame.data(), frame.data() + frame.size()}; from.Next();)
    {
        const std::uint32_t kind = from.field;
        // Message moves past the content even if the kind is unknown. Of several known kinds, the
        // last one wins.
        ReadKind(kind, from.Message(), message);
    }
    // Reached with an empty frame or one that has only unknown kinds.
    if (!message)
        throw ProtobufChannelCodecException(ChannelMessageKindNotSet);
    return *std::move(message);
}

} // namespace sdk
