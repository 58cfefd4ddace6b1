/*
 * Fixes the byte format of requests and messages, and the numbers of commands. Some tests write a
 * request and read it back; others compare with literal bytes, since a round trip alone would miss
 * an error made alike on both sides.
 */
using Korval.Net;

namespace Korval.Tests.Net;

public sealed class CodecTests
{
    /// <summary>
    /// Puts a command number in front of the body: 1 and 45 make 1 × 256 + 45 = 301, which is PING.
    /// </summary>
    private static IncomingMessage Read(params byte[] body) => new([1, 45, .. body]);

    private static byte[] Body(OutgoingRequest request) => request.ToBytes(CommandTable.Standard)[2..];

    [Fact]
    public void What_is_written_is_read_again()
    {
        // Holds letters beyond ASCII, a surrogate pair and more than 255 characters, so a length
        // of one byte would not do.
        string any = "Ổi Ễnh \uD83C\uDF4B" + new string('x', 300);
        IncomingMessage read = new(new OutgoingRequest("MATCH.HISTORY")
            .WriteByte(-1).WriteBool(true).WriteShort(-2).WriteInt(int.MinValue).WriteLong(-5_000_000_000)
            .WriteString(any).WriteString("").WriteAsciiString("é1").WriteByteList([1, -1, 300]).ToBytes(CommandTable.Standard));
        Assert.Equal(960, read.CommandNumber);
        Assert.Equal((-1, -1), (read.ReadByte(peek: true), read.ReadByte()));
        Assert.True(read.ReadBool());
        Assert.Equal((-2, int.MinValue, -5_000_000_000), (read.ReadShort(), read.ReadInt(), read.ReadLong()));
        // Taken before the texts are read. The copy has its own position, so it still gives the
        // first text after the original is used up.
        IncomingMessage copy = read.CopyRemaining();
        Assert.Equal((any, "", "?1"), (read.ReadString(), read.ReadString(), read.ReadAsciiString()));
        // Only the low byte of a value is kept: 300 - 256 = 44.
        Assert.Equal([1, -1, 44], read.ReadByteList());
        Assert.Equal(0, read.RemainingBytes);
        Assert.Equal(any, copy.ReadString());
    }

    [Fact]
    public void A_text_without_end_is_cut_and_the_next_field_is_read()
    {
        IncomingMessage read = new(new OutgoingRequest("ALERT").WriteString(new('x', short.MaxValue)).WriteInt(7).ToBytes(CommandTable.Standard));
        // The text is cut, but the reader still skips all 32,767 characters; otherwise the 7 would
        // be read from the middle of the x's.
        Assert.Equal((IncomingMessage.MaxTextLength, 7), (read.ReadString().Length, read.ReadInt()));
    }

    [Fact]
    public void The_bytes_are_those_that_the_server_expects()
    {
        Assert.Equal([0x01, 0x2D], new OutgoingRequest("PING").ToBytes(CommandTable.Standard));
        // A two-byte count of characters comes first, then two bytes for each, high byte first.
        Assert.Equal([0x00, 0x02, 0x00, 0x41, 0x1E, 0xA1], Body(new OutgoingRequest("PING").WriteString("Aạ")));
        Assert.Equal([0x00, 0x00, 0x00, 0x02, 0x61, 0x62], Body(new OutgoingRequest("PING").WriteAsciiString32("ab")));
        Assert.Equal("ab?", Read(3, 0x61, 0x62, 0xE9).ReadAsciiString());
        // As a list of texts these bytes mean an empty list, while ReadString and ReadByteList
        // reject them.
        Assert.Empty(Read(0xFF, 0xFF).ReadStringList());
    }

    [Fact]
    public void A_count_that_promises_too_much_fails_and_so_does_a_text_that_does_not_fit()
    {
        Assert.Throws<InvalidFrameException>(() => Read(0, 3, 0, 0x41, 0, 0x42).ReadString());
        Assert.Throws<InvalidFrameException>(() => Read(0xFF, 0xFF).ReadString());
        Assert.Throws<InvalidFrameException>(() => Read(0xFF, 0xFF).ReadByteList());
        Assert.Throws<InvalidFrameException>(() => Read(9, 1).ReadAsciiString());
        Assert.Throws<InvalidFrameException>(() => new IncomingMessage([1]));
        // Each size is one above a limit: 255 for an unsigned byte, 32,767 for a signed short and
        // 127 for a signed byte.
        Assert.Throws<ArgumentException>(() => new OutgoingRequest("PING").WriteAsciiString(new('a', 256)));
        Assert.Throws<ArgumentException>(() => new OutgoingRequest("PING").WriteString(new('a', 32768)));
        Assert.Throws<ArgumentException>(() => new OutgoingRequest("PING").WriteList(new int[128], static (row, value) => row.WriteInt(value)));
    }

    [Fact]
    public void Every_command_has_a_number_of_its_own_and_settings_can_add_some()
    {
        CommandTable table = CommandTable.Standard;
        Assert.Distinct(table.Names.Select(table.GetNumber));
        Assert.Equal((301, 433, 1125), (table.GetNumber("PING"), table.GetNumber("GET_TABLE_DATA_EX"), table.GetNumber("APP.MAINTAIN")));
        Assert.Throws<KeyNotFoundException>(() => table.GetNumber("ping"));
        // An added entry may also reuse a standard name; PING then has 1201 in place of 301, in
        // both directions.
        CommandTable own = new([new("69C.HISTORY", 1200), new("PING", 1201)]);
        Assert.Equal((1200, 1201, "PING"), (own.GetNumber("69C.HISTORY"), own.GetNumber("PING"), own.GetName(1201)));
    }
}
