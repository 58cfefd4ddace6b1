using System.Buffers.Binary;

namespace Korval.Net;

/// <summary>
/// Builds a request: the command's name, then its fields in the order that the command defines. The practice server also
/// uses this class for its replies and events.
/// </summary>
public sealed class OutgoingRequest(string command)
{
    private byte[] buffer = new byte[64];
    private int length = 2; // the first two bytes are the command number, which ToBytes writes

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

    /// <summary>Writes the lowest eight bits of the value.</summary>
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

    /// <summary>Writes a UTF-16 text of at most 32,767 characters.</summary>
    public OutgoingRequest WriteString(string text)
    {
        ThrowIfTooLong(text.Length, short.MaxValue);
        WriteShort(text.Length);
        Span<byte> bytes = ReserveBytes(2 * text.Length);
        for (int i = 0; i < text.Length; i++)
        {
            BinaryPrimitives.WriteUInt16BigEndian(bytes[(2 * i)..], text[i]);
        }

        return this;
    }

    /// <summary>Writes a text of at most 255 characters with one byte each. Characters that are not ASCII become "?".</summary>
    public OutgoingRequest WriteAsciiString(string text)
    {
        ThrowIfTooLong(text.Length, byte.MaxValue);
        WriteByte(text.Length);
        WriteAscii(text);
        return this;
    }

    /// <summary>Like <see cref="WriteAsciiString"/>, but the length takes four bytes instead of one.</summary>
    public OutgoingRequest WriteAsciiString32(string text)
    {
        WriteInt(text.Length);
        WriteAscii(text);
        return this;
    }

    // Writes exactly one byte for each char of the text, because the length has already been written.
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
        ThrowIfTooLong(list.Count, short.MaxValue);
        WriteShort(list.Count);
        foreach (int value in list)
        {
            WriteByte(value);
        }

        return this;
    }

    /// <summary>Writes one byte with the number of records, then the records. There can be at most 127.</summary>
    public OutgoingRequest WriteList<T>(IReadOnlyCollection<T> list, Action<OutgoingRequest, T> writeItem)
    {
        ThrowIfTooLong(list.Count, sbyte.MaxValue);
        WriteByte(list.Count);
        foreach (T item in list)
        {
            writeItem(this, item);
        }

        return this;
    }

    private void ThrowIfTooLong(int count, int max)
    {
        if (count > max)
        {
            throw new ArgumentException($"A text or list in the request '{Command}' has the length {count}, but the maximum is {max}.");
        }
    }

    /// <summary>Returns the complete frame.</summary>
    public byte[] ToBytes(CommandTable table)
    {
        BinaryPrimitives.WriteUInt16BigEndian(buffer, (ushort)table.GetNumber(Command));
        return buffer.AsSpan(0, length).ToArray();
    }
}
