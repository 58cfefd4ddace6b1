using System.Buffers.Binary;
using System.Text;

namespace Korval.Net;

/// <summary>Thrown when a frame ends before its last field or contains an impossible value.</summary>
public sealed class InvalidFrameException(string text = "The frame ends too early.") : Exception(text);

/// <summary>
/// Reads the fields of a frame, which is one message as bytes. The command defines the order of the fields. Numbers are big-endian.
/// </summary>
public sealed class IncomingMessage
{
    /// <summary>Longer texts are cut off after this number of characters. No screen shows longer texts.</summary>
    public const int MaxTextLength = 8_000;

    /// <summary>The maximum number of cards in one frame. No deck has more cards.</summary>
    private const int MaxCards = 250;

    private readonly byte[] frame;
    private int position = 2, cardCount;

    /// <param name="frame">The command number in two bytes, then the fields.</param>
    public IncomingMessage(byte[] frame)
    {
        if (frame.Length < 2)
        {
            throw new InvalidFrameException();
        }

        this.frame = frame;
    }

    public int CommandNumber => BinaryPrimitives.ReadUInt16BigEndian(frame);

    public int RemainingBytes => frame.Length - position;

    private ReadOnlySpan<byte> ReadBytes(int count)
    {
        if ((uint)count > (uint)(frame.Length - position))
        {
            ThrowInvalidFrame();
        }

        ReadOnlySpan<byte> bytes = new(frame, position, count);
        position += count;
        return bytes;
    }

    private static void ThrowInvalidFrame() => throw new InvalidFrameException();

    /// <summary>
    /// Reads a signed byte. With <paramref name="peek"/> the position does not change, so the next call reads the same byte.
    /// </summary>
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
    public int ReadShort() => BinaryPrimitives.ReadInt16BigEndian(ReadBytes(2));
    public int ReadInt() => BinaryPrimitives.ReadInt32BigEndian(ReadBytes(4));
    public long ReadLong() => BinaryPrimitives.ReadInt64BigEndian(ReadBytes(8));

    /// <summary>Reads a text with one byte per character. Characters that are not ASCII become "?".</summary>
    public string ReadAsciiString() => Encoding.ASCII.GetString(ReadBytes(ReadBytes(1)[0]));

    /// <summary>Reads a UTF-16 text.</summary>
    public string ReadString()
    {
        int length = ReadShort();
        ReadOnlySpan<byte> bytes = ReadBytes(length < 0 ? throw new InvalidFrameException() : 2 * length);
        return string.Create(Math.Min(length, MaxTextLength), bytes, static (text, bytes) =>
        {
            for (int i = 0; i < text.Length; i++)
            {
                text[i] = (char)BinaryPrimitives.ReadUInt16BigEndian(bytes[(2 * i)..]);
            }
        });
    }

    /// <summary>Reads a list of card codes.</summary>
    public List<int> ReadByteList()
    {
        ReadOnlySpan<byte> bytes = ReadBytes(ReadShort());
        AddToCardCount(bytes.Length);
        List<int> list = new(bytes.Length);
        foreach (byte value in bytes)
        {
            list.Add((sbyte)value);
        }

        return list;
    }

    /// <summary>
    /// Adds to the number of cards in this frame. Called for face-down cards, of which the frame contains only the number. Throws if the
    /// total exceeds <see cref="MaxCards"/>.
    /// </summary>
    public void AddToCardCount(int addedCards)
    {
        cardCount += addedCards;
        if (cardCount > MaxCards)
        {
            throw new InvalidFrameException($"The frame contains more than {MaxCards} cards.");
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

    /// <summary>Reads one byte with the number of records, then the records.</summary>
    public List<T> ReadList<T>(Func<IncomingMessage, T> readItem) => ReadList(ReadByte(), readItem);

    /// <summary>Reads the given number of records. A negative count returns an empty list.</summary>
    public List<T> ReadList<T>(int count, Func<IncomingMessage, T> readItem)
    {
        List<T> list = [];
        for (int i = 0; i < count; i++)
        {
            list.Add(readItem(this));
        }

        return list;
    }

    /// <summary>
    /// Skips fields. Each character stands for one field: "a" for an ASCII text, "u" for a UTF-16 text, and a digit for a number
    /// of that many bytes.
    /// </summary>
    public void Skip(string fieldFormat)
    {
        foreach (char field in fieldFormat)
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

    /// <summary>Whether the message consists of exactly these fields, in the format of <see cref="Skip"/>.</summary>
    internal bool MatchesFormat(string fieldFormat)
    {
        IncomingMessage copy = new(frame);
        try
        {
            copy.Skip(fieldFormat);
            return copy.RemainingBytes == 0;
        }
        catch (InvalidFrameException)
        {
            return false;
        }
    }

    /// <summary>Returns a copy with the same unread fields, which can be read independently.</summary>
    public IncomingMessage CopyRemaining() => new(frame) { position = position };

    internal void Rewind()
    {
        position = 2;
        cardCount = 0;
    }
}
