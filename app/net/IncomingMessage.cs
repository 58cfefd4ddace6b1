using System.Buffers.Binary;
using System.Text;

namespace Korval.Net;

/// <summary>A frame ended before all that it promises was read, or promises what cannot be.</summary>
public sealed class ShortFrameException(string text = "The frame ends too early.") : Exception(text);

/// <summary>
/// Reads a received frame field by field, in the order that its command fixes. Numbers have their high byte first.
/// </summary>
public sealed class IncomingMessage
{
    /// <summary>What a text has beyond it is left out: no screen shows more, and no list packs more into one.</summary>
    public const int LongestText = 8_000;

    /// <summary>A frame names no more cards than that, however they are spread: no deck has as many.</summary>
    public const int MostCards = 250;

    private readonly byte[] frame;
    private int at = 2, cards;

    /// <param name="frame">Two bytes of command number, then the fields.</param>
    public IncomingMessage(byte[] frame)
    {
        if (frame.Length < 2)
        {
            throw new ShortFrameException();
        }

        this.frame = frame;
    }

    public int CommandNumber => BinaryPrimitives.ReadUInt16BigEndian(frame);

    /// <summary>Bytes that have not been read yet.</summary>
    public int Left => frame.Length - at;

    private ReadOnlySpan<byte> Take(int count)
    {
        if ((uint)count > (uint)(frame.Length - at))
        {
            Fail();
        }

        ReadOnlySpan<byte> taken = new(frame, at, count);
        at += count;
        return taken;
    }

    private static void Fail() => throw new ShortFrameException();

    /// <summary>A signed byte; with <paramref name="peek"/> it stays to be read again.</summary>
    public int ReadByte(bool peek = false)
    {
        if (at >= frame.Length)
        {
            Fail();
        }

        int value = (sbyte)frame[at];
        at += peek ? 0 : 1;
        return value;
    }

    public bool ReadBool() => ReadByte() == 1;
    public int ReadShort() => BinaryPrimitives.ReadInt16BigEndian(Take(2));
    public int ReadInt() => BinaryPrimitives.ReadInt32BigEndian(Take(4));
    public long ReadLong() => BinaryPrimitives.ReadInt64BigEndian(Take(8));

    /// <summary>A text of single bytes; what is not ASCII reads as "?".</summary>
    public string ReadAsciiString() => Encoding.ASCII.GetString(Take(Take(1)[0]));

    /// <summary>A text of any letters.</summary>
    public string ReadString()
    {
        int units = ReadShort();
        ReadOnlySpan<byte> bytes = Take(units < 0 ? throw new ShortFrameException() : 2 * units);
        return string.Create(Math.Min(units, LongestText), bytes, static (text, bytes) =>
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
        ReadOnlySpan<byte> bytes = Take(ReadShort());
        CountCards(bytes.Length);
        List<int> list = new(bytes.Length);
        foreach (byte value in bytes)
        {
            list.Add((sbyte)value);
        }

        return list;
    }

    /// <summary>The frame tells of so many further cards, open or closed.</summary>
    public void CountCards(int more)
    {
        if ((cards += more) > MostCards)
        {
            throw new ShortFrameException("The frame names more cards than there are.");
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
    public List<T> ReadList<T>(Func<IncomingMessage, T> read) => ReadList(ReadByte(), read);

    /// <summary>Reads so many records; a count below zero means none.</summary>
    public List<T> ReadList<T>(int count, Func<IncomingMessage, T> read)
    {
        List<T> list = [];
        for (int i = 0; i < count; i++)
        {
            list.Add(read(this));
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
    internal bool Holds(string fields)
    {
        IncomingMessage whole = new(frame);
        try
        {
            whole.Skip(fields);
            return whole.Left == 0;
        }
        catch (ShortFrameException)
        {
            return false;
        }
    }

    /// <summary>Another reader of the fields that are left; each reads for itself.</summary>
    public IncomingMessage CopyRemaining() => new(frame) { at = at };

    internal void Rewind() => (at, cards) = (2, 0);
}
