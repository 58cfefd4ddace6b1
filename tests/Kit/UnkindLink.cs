using System.Buffers.Binary;
using Korval.Net;
using Korval.Practice;

namespace Korval.Kit;

/// <summary>
/// A link to a server that promises no more than it has to. It leaves out answers that nobody may wait for, tells what
/// happens together in another order, tells a state twice, and fills in what means nothing as it likes.
/// </summary>
/// <param name="inner">To the practice server, which does none of this.</param>
/// <param name="clock">Of that server.</param>
/// <param name="seed">Of its whims.</param>
/// <param name="scene">What its player sees: some of it belongs to single games.</param>
public sealed class UnkindLink(ILink inner, Clock clock, int seed, Func<string> scene) : TappedLink(inner)
{
    private const double Together = 0.03, Deal = 8;

    /// <summary>Chats and plays: all see what comes of them.</summary>
    private static readonly HashSet<string> unpromised =
    [
        "CHAT.SEND", "BROADCAST", "FIRE_CARD", "PASS_TURN", "SORT_CARD", "TAKE", "EAT", "REMOVE", "DROP_BAND", "DROP_AVAILABLE_BAND", "SEND_CARD",
        "BET", "HIT", "STAY", "RAISE", "CHECK", "CALL", "FOLD", "OPEN",
    ];

    private static readonly HashSet<string> ofMatches =
    [
        "START_MATCH", "SET_TURN", "ENTER_STATE", "MOVE", "CLEAR_CARDS", "SET_CARDS", "TAKE_CARD", "SET_PLAYER_ATTR", "SHOW_PLAYER_CARD", "SPREAD", "DROP",
        "BET", "RAISE", "CHECK", "FOLD", "DIVIDE_CHIP", "GAMEOVER",
    ];

    private static readonly HashSet<string> states = ["BALANCE_CHANGED", "OWNER_CHANGED", "ENTER_STATE", "MINIGAME.POT_CHANGED"];

    /// <param name="Command">Its name.</param>
    /// <param name="Bytes">As they arrived, or changed.</param>
    /// <param name="IsAnswer">Else an event.</param>
    private sealed record Frame(string Command, byte[] Bytes, bool IsAnswer)
    {
        public bool IsGrant => IsAnswer && unpromised.Contains(Command) && Bytes is [_, _, 0];
        public bool IsOfNothing => Command == "BAUCUA.DIVIDE_CHIP" && Bytes is [_, _, _, 0, 0]; // nobody need be told that he has won nothing
        public bool IsOfMatch => !IsAnswer && ofMatches.Contains(Command);
        public bool IsOfTurn => Command == "SET_TURN" && Bytes.Length > 2 && (sbyte)Bytes[2] >= -1;
    }

    private readonly Random random = new(seed);
    private string asked = "";
    private Frame? held;

    // The practice server answers at once, before it tells the event of the same command.
    public override void Send(byte[] frame)
    {
        asked = CommandOf(frame);
        base.Send(frame);
        asked = "";
    }

    private bool TakesTurnsAtOnce => scene() is "XiTo" or "Poker" or "XiDach";

    private static string CommandOf(byte[] frame) => frame.Length < 2 ? "" : CommandTable.Standard.NameOf(BinaryPrimitives.ReadUInt16BigEndian(frame));

    private bool Happens(double chance) => random.NextDouble() < chance;

    protected override void Arrive(byte[] bytes)
    {
        string command = CommandOf(bytes);
        bool isAnswer = asked.Length > 0 && command == asked;
        asked = isAnswer ? "" : asked;
        Frame frame = new(command, Happens(0.5) ? Change(command, bytes, isAnswer) : bytes, isAnswer);
        if (frame.IsOfNothing || (frame.IsGrant && Happens(0.5)))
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
        if (!frame.IsAnswer && states.Contains(frame.Command) && Happens(0.2))
        {
            Deliver(frame.Bytes);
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
        const int Times = 5, Text = 3;
        byte[] changed = [.. frame];
        switch (command)
        {
            case "SET_TURN" when scene() == "XocDia" && frame.Length == Times + 2:
                BinaryPrimitives.WriteInt16BigEndian(changed.AsSpan(Times), (short)random.Next(200));
                break;
            case "RAISE" when !isAnswer && frame.Length > Text && frame.Length == Text + 1 + frame[Text] + 8:
                byte[] text = "raise"u8[..random.Next(6)].ToArray();
                return [.. frame.AsSpan(0, Text), (byte)text.Length, .. text, .. frame.AsSpan(Text + 1 + frame[Text])];
            case "69C.START" or "RIDERIR.START" when isAnswer && frame is [_, _, 0, ..]:
                changed[FreeSpinsAt(frame)] = (byte)random.Next(20);
                break;
            case "RIDERIR.GET_INFO_DETAIL" when isAnswer && frame is [_, _, 0, ..]:
                BinaryPrimitives.WriteInt32BigEndian(changed.AsSpan(^4..), random.Next(20_000));
                break;
        }

        return changed;
    }

    private static int FreeSpinsAt(byte[] frame)
    {
        IncomingMessage answer = new(frame);
        answer.ReadByte();
        answer.ReadList(answer.ReadByte(), static cell => cell.ReadByte());
        answer.ReadList(answer.ReadByte(), static line => (line.ReadByte(), line.ReadByte(), line.ReadByte()));
        answer.ReadInt();
        return frame.Length - answer.Left;
    }
}
