/*
 * Checks the binary form of messages from both sides: fields written by OutgoingRequest are read
 * back through IncomingMessage, and hand-made bytes are compared or fed to the reader. A message
 * starts with a command number of two bytes, high byte first, which CommandTable maps to a name;
 * the fields follow without any types or names. Reads must therefore come in the order of the
 * writes.
 */
using Korval.Net;

namespace Korval.Tests.Net;

public sealed class MessageFormatTests
{
    /// <summary>
    /// The two bytes in front are the number of PING: 1 * 256 + 45 = 301. Tests pass only the
    /// fields.
    /// </summary>
    private static IncomingMessage CreateMessage(params byte[] body) => new([1, 45, .. body]);

    private static byte[] GetFieldBytes(OutgoingRequest request) => request.ToBytes(CommandTable.Standard)[2..];

    [Fact]
    public void Written_fields_can_be_read_back()
    {
        // The text has letters beyond one byte, a surrogate pair and more than 255 characters, so
        // both bytes of its length are needed.
        string text = "Ổi Ễnh \uD83C\uDF4B" + new string('x', 300);
        IncomingMessage message = new(new OutgoingRequest("MATCH.HISTORY")
            .WriteByte(-1).WriteBool(true).WriteShort(-2).WriteInt(int.MinValue).WriteLong(-5_000_000_000)
            .WriteString(text).WriteString("").WriteAsciiString("é1").WriteByteList([1, -1, 300]).ToBytes(CommandTable.Standard));
        Assert.Equal(960, message.CommandNumber);
        // Tuple items are evaluated from left to right: the peek must leave the position alone, or
        // the second read would give the 1 of WriteBool(true).
        Assert.Equal((-1, -1), (message.ReadByte(peek: true), message.ReadByte()));
        Assert.True(message.ReadBool());
        Assert.Equal((-2, int.MinValue, -5_000_000_000), (message.ReadShort(), message.ReadInt(), message.ReadLong()));
        // The copy starts at the text. Reading the message to its end must not move the copy,
        // which is checked last.
        IncomingMessage copy = message.CopyRemaining();
        Assert.Equal((text, "", "?1"), (message.ReadString(), message.ReadString(), message.ReadAsciiString()));
        // Only the low byte of a number is kept: 300 - 256 = 44, while 0xFF is read as -1.
        Assert.Equal([1, -1, 44], message.ReadByteList());
        Assert.Equal(0, message.RemainingBytes);
        Assert.Equal(text, copy.ReadString());
    }

    [Fact]
    public void Truncating_an_overlong_text_does_not_affect_the_next_field()
    {
        // The reader returns at most MaxTextLength characters but has to skip all 32767, or the
        // number would be read out of the middle of the text.
        IncomingMessage message = new(new OutgoingRequest("ALERT").WriteString(new('x', short.MaxValue)).WriteInt(7).ToBytes(CommandTable.Standard));
        Assert.Equal((IncomingMessage.MaxTextLength, 7), (message.ReadString().Length, message.ReadInt()));
    }

    [Fact]
    public void Requests_are_encoded_as_the_server_expects()
    {
        Assert.Equal([0x01, 0x2D], new OutgoingRequest("PING").ToBytes(CommandTable.Standard));
        // A length of 2 counts characters, not bytes; each takes two bytes, so "ạ" is 1E A1.
        Assert.Equal([0x00, 0x02, 0x00, 0x41, 0x1E, 0xA1], GetFieldBytes(new OutgoingRequest("PING").WriteString("Aạ")));
        Assert.Equal([0x00, 0x00, 0x00, 0x02, 0x61, 0x62], GetFieldBytes(new OutgoingRequest("PING").WriteAsciiString32("ab")));
        Assert.Equal("ab?", CreateMessage(3, 0x61, 0x62, 0xE9).ReadAsciiString());
        // 0xFFFF is -1 as a signed length. It means an empty list here, whereas ReadString and
        // ReadByteList reject it below.
        Assert.Empty(CreateMessage(0xFF, 0xFF).ReadStringList());
    }

    [Fact]
    public void Reading_or_writing_an_invalid_length_throws_an_exception()
    {
        // The length promises three characters and only two follow.
        Assert.Throws<InvalidFrameException>(() => CreateMessage(0, 3, 0, 0x41, 0, 0x42).ReadString());
        Assert.Throws<InvalidFrameException>(() => CreateMessage(0xFF, 0xFF).ReadString());
        Assert.Throws<InvalidFrameException>(() => CreateMessage(0xFF, 0xFF).ReadByteList());
        Assert.Throws<InvalidFrameException>(() => CreateMessage(9, 1).ReadAsciiString());
        Assert.Throws<InvalidFrameException>(() => new IncomingMessage([1]));
        Assert.Throws<ArgumentException>(() => new OutgoingRequest("PING").WriteAsciiString(new('a', 256)));
        Assert.Throws<ArgumentException>(() => new OutgoingRequest("PING").WriteString(new('a', 32768)));
        // 128 rows are one more than a signed byte can count.
        Assert.Throws<ArgumentException>(() => new OutgoingRequest("PING").WriteList(new int[128], static (row, value) => row.WriteInt(value)));
    }

    [Fact]
    public void Commands_have_unique_numbers_and_new_commands_can_be_added()
    {
        CommandTable table = CommandTable.Standard;
        Assert.Distinct(table.Names.Select(table.GetNumber));
        Assert.Equal((301, 433, 1125), (table.GetNumber("PING"), table.GetNumber("GET_TABLE_DATA_EX"), table.GetNumber("APP.MAINTAIN")));
        // Names are case-sensitive.
        Assert.Throws<KeyNotFoundException>(() => table.GetNumber("ping"));
        // A table may give PING another number than the 301 of the standard one.
        CommandTable extendedTable = new([new("69C.HISTORY", 1200), new("PING", 1201)]);
        Assert.Equal((1200, 1201, "PING"), (extendedTable.GetNumber("69C.HISTORY"), extendedTable.GetNumber("PING"), extendedTable.GetName(1201)));
    }
}
