using System.Buffers.Binary;

namespace Korval.Net;

/// <summary>
/// A request under construction: the command's name, then its fields in the order that the command fixes. The practice
/// server writes its answers and events with it too.
/// </summary>
public sealed class OutgoingRequest(string command)
{
    private byte[] buffer = new byte[64];
    private int length = 2; // the command number comes when the request is sent

    public string Command { get; } = command;

    private Span<byte> ReserveBytes(int count)
    {
        if (length + count > buffer.Length)
        {
            Array.Resize(ref buffer, Math.Max(buffer.Length * 2, length + count));
        }

        length += count;
        return buffer.AsSpan(length - count, count);
    }

    /// <summary>The low eight bits of a number.</summary>
    public OutgoingRequest WriteByte(int value)
    {
        ReserveBytes(1)[0] = (byte)value;
        return this;
    }

    public OutgoingRequest WriteBool(bool value) => WriteByte(value ? 1 : 0);

    public OutgoingRequest WriteShort(int value)
    {
        BinaryPrimitives.WriteInt16BigEndian(ReserveBytes(2), (short)value);
        return this;
    }

    public OutgoingRequest WriteInt(int value)
    {
        BinaryPrimitives.WriteInt32BigEndian(ReserveBytes(4), value);
        return this;
    }

    public OutgoingRequest WriteLong(long value)
    {
        BinaryPrimitives.WriteInt64BigEndian(ReserveBytes(8), value);
        return this;
    }

    /// <summary>A text of any letters, at most 32,767.</summary>
    public OutgoingRequest WriteString(string text)
    {
        CheckCount(text.Length, short.MaxValue);
        WriteShort(text.Length);
        Span<byte> bytes = ReserveBytes(2 * text.Length);
        for (int i = 0; i < text.Length; i++)
        {
            BinaryPrimitives.WriteUInt16BigEndian(bytes[(2 * i)..], text[i]);
        }

        return this;
    }

    /// <summary>A text of single bytes, at most 255; other letters become "?".</summary>
    public OutgoingRequest WriteAsciiString(string text)
    {
        CheckCount(text.Length, byte.MaxValue);
        WriteByte(text.Length);
        WriteAscii(text);
        return this;
    }

    /// <summary>As <see cref="WriteAsciiString"/>, behind a count of four bytes.</summary>
    public OutgoingRequest WriteAsciiString32(string text)
    {
        WriteInt(text.Length);
        WriteAscii(text);
        return this;
    }

    // One byte for each UTF-16 unit, so that the count always holds.
    private void WriteAscii(string text)
    {
        Span<byte> bytes = ReserveBytes(text.Length);
        for (int i = 0; i < text.Length; i++)
        {
            bytes[i] = char.IsAscii(text[i]) ? (byte)text[i] : (byte)'?';
        }
    }

    public OutgoingRequest WriteByteList(IReadOnlyCollection<int> list)
    {
        CheckCount(list.Count, short.MaxValue);
        WriteShort(list.Count);
        foreach (int value in list)
        {
            WriteByte(value);
        }

        return this;
    }

    /// <summary>A list of at most 127 records behind a count of one byte.</summary>
    public OutgoingRequest WriteList<T>(IReadOnlyCollection<T> list, Action<OutgoingRequest, T> writeItem)
    {
        CheckCount(list.Count, sbyte.MaxValue);
        WriteByte(list.Count);
        foreach (T entry in list)
        {
            writeItem(this, entry);
        }

        return this;
    }

    private void CheckCount(int count, int max)
    {
        if (count > max)
        {
            throw new ArgumentException($"A text or list of {count} does not fit into '{Command}': {max} is the most.");
        }
    }

    /// <summary>The whole frame.</summary>
    public byte[] ToBytes(CommandTable table)
    {
        BinaryPrimitives.WriteUInt16BigEndian(buffer, (ushort)table.GetNumber(Command));
        return buffer.AsSpan(0, length).ToArray();
    }
}
