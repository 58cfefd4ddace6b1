using System.Buffers.Binary;
using Korval.CardTable;
using Korval.Net;
using Korval.Practice;

namespace Korval.Kit;

/// <summary>
/// A link to a server that promises no more than it has to. It leaves out answers that nobody may wait for and what need not be
/// told, tells what happens together in another order or one by one, and fills in what means nothing as it likes. With an odd
/// seed it tells a state only when another one is entered, and not that there is nothing to do where nobody would do anything;
/// with an even one it tells some twice.
/// </summary>
/// <param name="inner">To the practice server, which does none of this.</param>
/// <param name="clock">Of that server.</param>
/// <param name="seed">Of its whims.</param>
/// <param name="scene">What its player sees: some of it belongs to single games.</param>
public sealed class UnkindLink(IConnection inner, Clock clock, int seed, Func<string> scene) : TappedLink(inner)
{
    private const double Together = 0.03, Deal = 8;

    /// <summary>Chats and plays: all see what comes of them.</summary>
    private static readonly HashSet<string> unpromised =
    [
        "CHAT.SEND", "BROADCAST", "PM.SUBS", "FIRE_CARD", "PASS_TURN", "SORT_CARD", "TAKE", "EAT", "REMOVE", "DROP_BAND", "DROP_AVAILABLE_BAND", "SEND_CARD",
        "BET", "HIT", "STAY", "RAISE", "CHECK", "CALL", "FOLD", "OPEN",
    ];

    private static readonly HashSet<string> ofMatches =
    [
        "START_MATCH", "SET_TURN", "ENTER_STATE", "MOVE", "CLEAR_CARDS", "SET_CARDS", "TAKE_CARD", "SET_PLAYER_ATTR", "SHOW_PLAYER_CARD", "SPREAD", "DROP",
        "BET", "RAISE", "CHECK", "FOLD", "DIVIDE_CHIP", "GAMEOVER",
    ];

    private static readonly HashSet<string> repeated = ["BALANCE_CHANGED", "OWNER_CHANGED", "ENTER_STATE", "MINIGAME.POT_CHANGED"];

    /// <param name="Command">Its name.</param>
    /// <param name="Bytes">As they arrived, or changed.</param>
    /// <param name="IsAnswer">Else an event.</param>
    private sealed record Frame(string Command, byte[] Bytes, bool IsAnswer)
    {
        public bool IsGrant => IsAnswer && unpromised.Contains(Command) && Bytes is [_, _, 0];
        public bool IsOfMatch => !IsAnswer && ofMatches.Contains(Command);
        public bool IsOfTurn => Command == "SET_TURN" && Bytes.Length > 2 && (sbyte)Bytes[2] >= -1;
    }

    private readonly Random random = new(seed);
    private readonly bool tellsStatesOnce = seed % 2 != 0;
    private readonly List<string> asked = [];
    private double askedAt;
    private Frame? held;
    private int ownSlot = -1; // at his table
    private byte[]? ownBalance; // that only his table has heard of
    private int state = -1, wait = -1; // in which the player has been told to be, and that of who has nothing to do
    private bool isNobodysTurn;

    // The practice server answers in the same moment, before it tells the event of the same command.
    public override void Send(byte[] frame)
    {
        if (askedAt != clock.Now)
        {
            asked.Clear();
            askedAt = clock.Now;
        }

        asked.Add(CommandOf(frame));
        base.Send(frame);
    }

    private bool TakesTurnsAtOnce => scene() is "XiTo" or "Poker" or "XiDach";

    private static string CommandOf(byte[] frame) => frame.Length < 2 ? "" : CommandTable.Standard.GetName(BinaryPrimitives.ReadUInt16BigEndian(frame));

    private bool Happens(double chance) => random.NextDouble() < chance;

    protected override void Arrive(byte[] bytes)
    {
        string command = CommandOf(bytes);
        bool isAnswer = askedAt == clock.Now && asked.Remove(command);
        if (!IsNews(command, bytes, isAnswer))
        {
            return;
        }

        if (command == "BALANCE_CHANGED" && bytes is [_, _, 255, ..] && (ownSlot >= 0 || ownBalance != null))
        {
            TellTableFirst(bytes);
            return;
        }

        foreach (byte[] part in command == "DIVIDE_CHIP" && scene() == "XiDach" ? Payments(bytes) : command == "BAUCUA.DIVIDE_CHIP" ? Prizes(bytes) : [bytes])
        {
            Take(new(command, Happens(0.5) ? Change(command, part, isAnswer) : part, isAnswer));
        }
    }

    // What the player has is told for his seat at once, and for himself some seconds later.
    private void TellTableFirst(byte[] balance)
    {
        if (ownBalance == null)
        {
            clock.After(1 + 3 * random.NextDouble(), () =>
            {
                Take(new("BALANCE_CHANGED", ownBalance!, IsAnswer: false));
                ownBalance = null;
            });
        }

        ownBalance = balance;
        Take(new("BALANCE_CHANGED", [.. balance[..2], (byte)ownSlot, .. balance[3..]], IsAnswer: false));
    }

    private void Take(Frame frame)
    {
        if (frame.IsGrant && Happens(0.5))
        {
            return;
        }

        if (held is { } earlier)
        {
            held = null;
            if (MaySwap(earlier, frame))
            {
                Deliver(frame);
                Deliver(earlier);
                return;
            }

            Deliver(earlier);
        }

        if ((frame.IsGrant || frame.IsOfMatch || frame.Command == "BALANCE_CHANGED") && Happens(0.5))
        {
            // The practice server begins the first turn when the cards are dealt; another one may begin it at once.
            held = frame;
            clock.After(frame.Command == "START_MATCH" && TakesTurnsAtOnce ? Deal : Together, () => Release(frame));
        }
        else
        {
            Deliver(frame);
        }
    }

    private void Release(Frame frame)
    {
        if (held == frame)
        {
            held = null;
            Deliver(frame);
        }
    }

    private void Deliver(Frame frame)
    {
        Deliver(frame.Bytes);
        if (!frame.IsAnswer && repeated.Contains(frame.Command) && !(tellsStatesOnce && frame.Command == "ENTER_STATE") && Happens(0.2))
        {
            Deliver(frame.Bytes);
        }
    }

    // ---- what need not be told

    private bool IsNews(string command, byte[] frame, bool isAnswer)
    {
        switch (command)
        {
            case "GET_TABLE_DATA_EX" when isAnswer && frame is [_, _, 0, ..] && ReadTable(frame) is { Table: { } table, Length: var length }:
                ownSlot = table.MySlot;
                wait = table.States.Values.FirstOrDefault(static state => state.name == "wait")?.id ?? -1;
                if (tellsStatesOnce && table.IsPlaying && table.CurrentStateId == wait && state >= 0)
                {
                    frame[length - 2] = (byte)state; // it says the same whenever it is asked
                }
                else
                {
                    state = table.CurrentStateId;
                }

                break;
            case "ENTER_PARENT_PLACE" or "KICK_PLAYER":
                ownSlot = -1;
                break;
            case "SET_TURN" when frame is [_, _, var slot, 0, var seconds, ..]:
                isNobodysTurn = (sbyte)slot == -1 && seconds == 0;
                break;
            case "ENTER_STATE" when tellsStatesOnce && frame is [_, _, var next]:
                bool isNews = next != state && !(next == wait && (isNobodysTurn || scene() is "XiTo" or "Poker"));
                state = isNews ? next : state;
                return isNews;
        }

        return true;
    }

    // The table up to what only its game knows, which may be of any length; none of a spoilt frame.
    private static (TableSnapshot? Table, int Length) ReadTable(byte[] frame)
    {
        IncomingMessage answer = new(frame);
        try
        {
            answer.ReadByte();
            return (TableSnapshot.Read(answer), frame.Length - answer.RemainingBytes);
        }
        catch (InvalidFrameException)
        {
            return default;
        }
    }

    // Each player's has a message of its own.
    private static IEnumerable<byte[]> Payments(byte[] frame)
    {
        const int Head = 3, Payment = 5;
        return frame.Length > Head ? frame.Skip(Head + 1).Chunk(Payment).Select(payment => (byte[])[.. frame.AsSpan(0, Head), 1, .. payment]) : [frame];
    }

    // Each face's has a message of its own, and nobody need be told that he has won nothing.
    private static IEnumerable<byte[]> Prizes(byte[] frame)
    {
        IncomingMessage note = new(frame);
        try
        {
            note.ReadByte();
            return note.ReadString().Split(';', StringSplitOptions.RemoveEmptyEntries).Select(static prize => new OutgoingRequest("BAUCUA.DIVIDE_CHIP").WriteByte(0).WriteString(prize + ";").ToBytes(CommandTable.Standard));
        }
        catch (InvalidFrameException)
        {
            return [frame]; // a spoilt one tells nobody anything
        }
    }

    private bool MaySwap(Frame first, Frame second)
    {
        return first.Command != second.Command && !second.IsAnswer
            && ((first.IsGrant && (second.IsOfMatch || (first.Command, second.Command) is ("CHAT.SEND", "CHAT.MSG")))
                || Either(Is("BALANCE_CHANGED"), static frame => frame.IsOfMatch)
                || Either(Is("SHOW_PLAYER_CARD"), static frame => frame.Command is "DROP" or "GAMEOVER")
                || (TakesTurnsAtOnce && Either(static frame => frame.IsOfTurn, Is("START_MATCH")))
                || (scene() == "TLMN" && Either(static frame => frame.IsOfTurn, Is("MOVE"))));

        bool Either(Predicate<Frame> one, Predicate<Frame> other) => !first.IsAnswer && ((one(first) && other(second)) || (one(second) && other(first)));

        static Predicate<Frame> Is(string command) => frame => frame.Command == command;
    }

    // ---- fields without a meaning

    private byte[] Change(string command, byte[] frame, bool isAnswer)
    {
        try
        {
            return ChangeFields(command, frame, isAnswer);
        }
        catch (InvalidFrameException)
        {
            return frame; // a spoilt one tells nobody anything
        }
    }

    private byte[] ChangeFields(string command, byte[] frame, bool isAnswer)
    {
        const int Times = 5, Text = 3;
        byte[] changed = [.. frame];
        switch (command)
        {
            case "GET_TABLE_DATA_EX" when isAnswer && frame is [_, _, 0, ..] && ReadTable(frame) is { Table: { } table, Length: var length }:
                if (changed.AsSpan(0, length).IndexOf("\x04wait"u8) is >= 0 and var name)
                {
                    "idle"u8.CopyTo(changed.AsSpan(name + 1));
                }

                if (table.IsPlaying && table.CurrentStateId == wait)
                {
                    changed[length - 2] = (byte)random.Next(2); // those that every client knows by itself say as much
                }

                return table.IsPlaying || scene() is "XocDia" or "Chan" ? changed : changed[..length]; // there it always follows
            case "START_MATCH" when scene() is "TLMN" or "Phom" or "MauBinh":
                return WithoutBacks(frame);
            case "SET_TURN" when scene() == "XocDia" && frame.Length == Times + 2:
                BinaryPrimitives.WriteInt16BigEndian(changed.AsSpan(Times), (short)random.Next(200));
                break;
            case "RAISE" when !isAnswer && scene() == "XiTo" && frame.Length > Text && frame.Length == Text + 1 + frame[Text] + 8:
                byte[] text = "raise"u8[..random.Next(6)].ToArray();
                return [.. frame.AsSpan(0, Text), (byte)text.Length, .. text, .. frame.AsSpan(Text + 1 + frame[Text])];
            case "CAOTHAP.END_GAME" when !isAnswer && frame.Length > 2:
                changed[2] = (byte)random.Next(256);
                break;
            case "69C.START" or "RIDERIR.START" when isAnswer && frame is [_, _, 0, ..]:
                changed[FreeSpinsAt(frame)] = (byte)random.Next(20);
                break;
            case "RIDERIR.GET_INFO_DETAIL" when isAnswer && frame is [_, _, 0, _, _, _, _, ..]:
                BinaryPrimitives.WriteInt32BigEndian(changed.AsSpan(^4..), random.Next(20_000));
                break;
        }

        return changed;
    }

    // Cards that their player alone sees are his alone to hear of.
    private static byte[] WithoutBacks(byte[] frame)
    {
        IncomingMessage start = new(frame);
        TableSnapshot.SkipPoints(start);
        IGrouping<int, CardGroup>[] board = [.. CardGroup.ReadBoard(start).Where(static group => group.Cards is { Count: > 0 }).GroupBy(static group => group.Slot)];
        return new OutgoingRequest("START_MATCH").WriteByte(0).WriteList(board, static (row, player) =>
            row.WriteByte(player.Key).WriteList([.. player], static (line, group) => line.WriteByte(group.Kind).WriteByte(-1).WriteByteList([.. group.Cards!]))).ToBytes(CommandTable.Standard);
    }

    private static int FreeSpinsAt(byte[] frame)
    {
        IncomingMessage answer = new(frame);
        answer.ReadByte();
        answer.ReadList(static cell => cell.ReadByte());
        answer.ReadList(static line => (line.ReadByte(), line.ReadByte(), line.ReadByte()));
        answer.ReadInt();
        int at = frame.Length - answer.RemainingBytes;
        answer.ReadByte();
        return at;
    }
}
