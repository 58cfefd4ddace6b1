using System.Buffers.Binary;
using System.Text;

namespace Korval.Net;

/// <summary>A frame ended before all that it promises was read, or promises what cannot be.</summary>
public sealed class InvalidFrameException(string text = "The frame ends too early.") : Exception(text);

/// <summary>
/// Reads a received frame field by field, in the order that its command fixes. Numbers have their high byte first.
/// </summary>
public sealed class IncomingMessage
{
    /// <summary>What a text has beyond it is left out: no screen shows more, and no list packs more into one.</summary>
    public const int MaxTextLength = 8_000;

    /// <summary>A frame names no more cards than that, however they are spread: no deck has as many.</summary>
    public const int MaxCards = 250;

    private readonly byte[] frame;
    private int position = 2, cards;

    /// <param name="frame">Two bytes of command number, then the fields.</param>
    public IncomingMessage(byte[] frame)
    {
        if (frame.Length < 2)
        {
            throw new InvalidFrameException();
        }

        this.frame = frame;
    }

    public int CommandNumber => BinaryPrimitives.ReadUInt16BigEndian(frame);

    /// <summary>Bytes that have not been read yet.</summary>
    public int RemainingBytes => frame.Length - position;

    private ReadOnlySpan<byte> TakeBytes(int count)
    {
        if ((uint)count > (uint)(frame.Length - position))
        {
            ThrowInvalidFrame();
        }

        ReadOnlySpan<byte> taken = new(frame, position, count);
        position += count;
        return taken;
    }

    private static void ThrowInvalidFrame() => throw new InvalidFrameException();

    /// <summary>A signed byte; with <paramref name="peek"/> it stays to be read again.</summary>
    public int ReadByte(bool peek = false)
    {
        if (position >= frame.Length)
        {
            ThrowInvalidFrame();
        }

        int value = (sbyte)frame[position];
        position += peek ? 0 : 1;
        return value;
    }

    public bool ReadBool() => ReadByte() == 1;
    public int ReadShort() => BinaryPrimitives.ReadInt16BigEndian(TakeBytes(2));
    public int ReadInt() => BinaryPrimitives.ReadInt32BigEndian(TakeBytes(4));
    public long ReadLong() => BinaryPrimitives.ReadInt64BigEndian(TakeBytes(8));

    /// <summary>A text of single bytes; what is not ASCII reads as "?".</summary>
    public string ReadAsciiString() => Encoding.ASCII.GetString(TakeBytes(TakeBytes(1)[0]));

    /// <summary>A text of any letters.</summary>
    public string ReadString()
    {
        int units = ReadShort();
        ReadOnlySpan<byte> bytes = TakeBytes(units < 0 ? throw new InvalidFrameException() : 2 * units);
        return string.Create(Math.Min(units, MaxTextLength), bytes, static (text, bytes) =>
        {
            for (int i = 0; i < text.Length; i++)
            {
                text[i] = (char)BinaryPrimitives.ReadUInt16BigEndian(bytes[(2 * i)..]);
            }
        });
    }

    /// <summary>Cards, by their codes.</summary>
    public List<int> ReadByteList()
    {
        ReadOnlySpan<byte> bytes = TakeBytes(ReadShort());
        AddToCardCount(bytes.Length);
        List<int> list = new(bytes.Length);
        foreach (byte value in bytes)
        {
            list.Add((sbyte)value);
        }

        return list;
    }

    /// <summary>The frame tells of so many further cards, open or closed.</summary>
    public void AddToCardCount(int addedCards)
    {
        if ((cards += addedCards) > MaxCards)
        {
            throw new InvalidFrameException("The frame names more cards than there are.");
        }
    }

    public List<string> ReadStringList()
    {
        int count = ReadShort();
        List<string> list = [];
        for (int i = 0; i < count; i++)
        {
            list.Add(ReadString());
        }

        return list;
    }

    /// <summary>Reads a list of records behind a count of one byte.</summary>
    public List<T> ReadList<T>(Func<IncomingMessage, T> readItem) => ReadList(ReadByte(), readItem);

    /// <summary>Reads so many records; a count below zero means none.</summary>
    public List<T> ReadList<T>(int count, Func<IncomingMessage, T> readItem)
    {
        List<T> list = [];
        for (int i = 0; i < count; i++)
        {
            list.Add(readItem(this));
        }

        return list;
    }

    /// <summary>Reads over fields. a: a short text, u: a text of any letters, a digit: a number of so many bytes.</summary>
    public void Skip(string fields)
    {
        foreach (char field in fields)
        {
            _ = field switch
            {
                'a' => ReadAsciiString().Length,
                'u' => ReadString().Length,
                '1' => ReadByte(),
                '2' => ReadShort(),
                '4' => ReadInt(),
                _ => ReadLong(),
            };
        }
    }

    /// <summary>The whole message consists of just these fields, written as for <see cref="Skip"/>.</summary>
    internal bool HasExactFields(string fields)
    {
        IncomingMessage whole = new(frame);
        try
        {
            whole.Skip(fields);
            return whole.RemainingBytes == 0;
        }
        catch (InvalidFrameException)
        {
            return false;
        }
    }

    /// <summary>Another reader of the fields that are left; each reads for itself.</summary>
    public IncomingMessage CopyRemaining() => new(frame) { position = position };

    internal void Rewind() => (position, cards) = (2, 0);
}
