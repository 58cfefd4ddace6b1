using System.Buffers.Binary;
using Korval.CardTable;
using Korval.Net;
using Korval.Practice;

namespace Korval.Kit;

/// <summary>
/// Makes the practice server behave like other servers with the same protocol. Some optional replies and events are missing. Messages
/// that belong together arrive in another order or in several parts, and unused fields have random values. With an odd seed, the state
/// of a table is sent only when it changes; with an even seed, it is sometimes sent twice.
/// </summary>
/// <param name="inner">The connection to the practice server.</param>
/// <param name="clock">The clock of the practice server.</param>
/// <param name="seed">Decides which messages are changed.</param>
/// <param name="getScene">Returns the name of the client's current scene. Some changes apply only to certain games.</param>
public sealed class UnusualServerConnection(IConnection inner, Clock clock, int seed, Func<string> getScene) : ConnectionWrapper(inner)
{
    // The maximum time that a frame is delayed so that the next frame can overtake it. The frame that starts a match can wait longer.
    private const double MaxFrameDelaySeconds = 0.03, MaxDealDelaySeconds = 8;

    /// <summary>Commands whose successful reply can be missing, because an event to all players follows.</summary>
    private static readonly HashSet<string> optionalReplies =
    [
        "CHAT.SEND", "BROADCAST", "PM.SUBS", "FIRE_CARD", "PASS_TURN", "SORT_CARD", "TAKE", "EAT", "REMOVE", "DROP_BAND", "DROP_AVAILABLE_BAND", "SEND_CARD",
        "BET", "HIT", "STAY", "RAISE", "CHECK", "CALL", "FOLD", "OPEN",
    ];

    private static readonly HashSet<string> matchEvents =
    [
        "START_MATCH", "SET_TURN", "ENTER_STATE", "MOVE", "CLEAR_CARDS", "SET_CARDS", "TAKE_CARD", "SET_PLAYER_ATTR", "SHOW_PLAYER_CARD", "SPREAD", "DROP",
        "BET", "RAISE", "CHECK", "FOLD", "DIVIDE_CHIP", "GAMEOVER",
    ];

    private static readonly HashSet<string> repeatableEvents = ["BALANCE_CHANGED", "OWNER_CHANGED", "ENTER_STATE", "MINIGAME.POT_CHANGED"];

    /// <param name="IsReply">True for a reply, false for an event.</param>
    private sealed record Frame(string Command, byte[] Bytes, bool IsReply)
    {
        public bool IsOptionalReply => IsReply && optionalReplies.Contains(Command) && Bytes is [_, _, 0];
        public bool IsMatchEvent => !IsReply && matchEvents.Contains(Command);
        public bool IsTurnStart => Command == "SET_TURN" && Bytes.Length > 2 && (sbyte)Bytes[2] >= -1;
    }

    private readonly Random random = new(seed);
    private readonly bool skipsRepeatedStates = seed % 2 != 0;
    private readonly List<string> pendingCommands = [];
    private double lastRequestTime;
    private Frame? delayedFrame;
    private int ownSlot = -1; // the player's seat number at the table, or -1
    private byte[]? delayedBalanceFrame; // a new balance that the client has received for the player's seat, but not yet for the account
    private int currentStateId = -1, waitStateId = -1; // the state that the client received last, and the state in which the local player cannot act
    private bool isNobodyOnTurn;

    // Records the command of the request. The practice server replies immediately, so the next frame with this command is the reply.
    public override void Send(byte[] frame)
    {
        if (lastRequestTime != clock.Now)
        {
            pendingCommands.Clear();
            lastRequestTime = clock.Now;
        }

        pendingCommands.Add(GetCommand(frame));
        base.Send(frame);
    }

    private bool CanTurnStartBeforeDeal => getScene() is "XiTo" or "Poker" or "XiDach";

    private static string GetCommand(byte[] frame) => frame.Length < 2 ? "" : CommandTable.Standard.GetName(BinaryPrimitives.ReadUInt16BigEndian(frame));

    private bool HappensWithProbability(double probability) => random.NextDouble() < probability;

    protected override void OnFrameReceived(byte[] frame)
    {
        string command = GetCommand(frame);
        bool isReply = lastRequestTime == clock.Now && pendingCommands.Remove(command);
        if (!ShouldDeliver(command, frame, isReply))
        {
            return;
        }

        if (command == "BALANCE_CHANGED" && frame is [_, _, 255, ..] && (ownSlot >= 0 || delayedBalanceFrame != null))
        {
            DeliverSeatBalanceFirst(frame);
            return;
        }

        foreach (byte[] bytesToDeliver in command == "DIVIDE_CHIP" && getScene() == "XiDach" ? SplitPayments(frame) : command == "BAUCUA.DIVIDE_CHIP" ? SplitPrizes(frame) : [frame])
        {
            DeliverOrDelay(new(command, HappensWithProbability(0.5) ? TryChangeUnusedFields(command, bytesToDeliver, isReply) : bytesToDeliver, isReply));
        }
    }

    // Updates the balance at the player's seat immediately, and the balance of the account one to four seconds later.
    private void DeliverSeatBalanceFirst(byte[] balanceFrame)
    {
        if (delayedBalanceFrame == null)
        {
            clock.After(1 + 3 * random.NextDouble(), () =>
            {
                DeliverOrDelay(new("BALANCE_CHANGED", delayedBalanceFrame!, IsReply: false));
                delayedBalanceFrame = null;
            });
        }

        delayedBalanceFrame = balanceFrame;
        DeliverOrDelay(new("BALANCE_CHANGED", [.. balanceFrame[..2], (byte)ownSlot, .. balanceFrame[3..]], IsReply: false));
    }

    private void DeliverOrDelay(Frame frame)
    {
        if (frame.IsOptionalReply && HappensWithProbability(0.5))
        {
            return;
        }

        if (delayedFrame is { } previousFrame)
        {
            delayedFrame = null;
            if (CanSwapFrames(previousFrame, frame))
            {
                DeliverToClient(frame);
                DeliverToClient(previousFrame);
                return;
            }

            DeliverToClient(previousFrame);
        }

        if ((frame.IsOptionalReply || frame.IsMatchEvent || frame.Command == "BALANCE_CHANGED") && HappensWithProbability(0.5))
        {
            // The practice server starts the first turn some seconds after the deal. Other servers can start it before the deal.
            delayedFrame = frame;
            clock.After(frame.Command == "START_MATCH" && CanTurnStartBeforeDeal ? MaxDealDelaySeconds : MaxFrameDelaySeconds, () => DeliverDelayedFrame(frame));
        }
        else
        {
            DeliverToClient(frame);
        }
    }

    private void DeliverDelayedFrame(Frame frame)
    {
        if (delayedFrame == frame)
        {
            delayedFrame = null;
            DeliverToClient(frame);
        }
    }

    private void DeliverToClient(Frame frame)
    {
        DeliverToClient(frame.Bytes);
        if (!frame.IsReply && repeatableEvents.Contains(frame.Command) && !(skipsRepeatedStates && frame.Command == "ENTER_STATE") && HappensWithProbability(0.2))
        {
            DeliverToClient(frame.Bytes);
        }
    }

    // ---- redundant events

    // Returns false for events that other servers would not send. Also records the seat number, the state and the turn of the table.
    private bool ShouldDeliver(string command, byte[] frame, bool isReply)
    {
        switch (command)
        {
            case "GET_TABLE_DATA_EX" when isReply && frame is [_, _, 0, ..] && ReadCommonTableData(frame) is { Table: { } table, Length: var commonLength }:
                ownSlot = table.MySlot;
                waitStateId = table.States.Values.FirstOrDefault(static state => state.name == "wait")?.id ?? -1;
                if (skipsRepeatedStates && table.IsPlaying && table.CurrentStateId == waitStateId && currentStateId >= 0)
                {
                    frame[commonLength - 2] = (byte)currentStateId; // the change to the wait state was not delivered, so the table data must contain the previous state
                }
                else
                {
                    currentStateId = table.CurrentStateId;
                }

                break;
            case "ENTER_PARENT_PLACE" or "KICK_PLAYER":
                ownSlot = -1;
                break;
            case "SET_TURN" when frame is [_, _, var slot, 0, var seconds, ..]:
                isNobodyOnTurn = (sbyte)slot == -1 && seconds == 0;
                break;
            case "ENTER_STATE" when skipsRepeatedStates && frame is [_, _, var nextStateId]:
                bool isNewState = nextStateId != currentStateId && !(nextStateId == waitStateId && (isNobodyOnTurn || getScene() is "XiTo" or "Poker"));
                currentStateId = isNewState ? nextStateId : currentStateId;
                return isNewState;
        }

        return true;
    }

    // Reads the part of the table data that all games share, and returns its length. Returns null and 0 if the frame is invalid.
    private static (TableSnapshot? Table, int Length) ReadCommonTableData(byte[] frame)
    {
        IncomingMessage reply = new(frame);
        try
        {
            reply.ReadByte();
            return (TableSnapshot.Read(reply), frame.Length - reply.RemainingBytes);
        }
        catch (InvalidFrameException)
        {
            return default;
        }
    }

    // Returns a separate message for each player's payment.
    private static IEnumerable<byte[]> SplitPayments(byte[] frame)
    {
        const int HeaderLength = 3, PaymentLength = 5;
        return frame.Length > HeaderLength ? frame.Skip(HeaderLength + 1).Chunk(PaymentLength).Select(payment => (byte[])[.. frame.AsSpan(0, HeaderLength), 1, .. payment]) : [frame];
    }

    // Returns a separate message for each winning symbol, and none if the player has won nothing.
    private static IEnumerable<byte[]> SplitPrizes(byte[] frame)
    {
        IncomingMessage message = new(frame);
        try
        {
            message.ReadByte();
            return message.ReadString().Split(';', StringSplitOptions.RemoveEmptyEntries).Select(static prize => new OutgoingRequest("BAUCUA.DIVIDE_CHIP").WriteByte(0).WriteString(prize + ";").ToBytes(CommandTable.Standard));
        }
        catch (InvalidFrameException)
        {
            return [frame]; // an invalid frame is passed on unchanged
        }
    }

    private bool CanSwapFrames(Frame first, Frame second)
    {
        return first.Command != second.Command && !second.IsReply
            && ((first.IsOptionalReply && (second.IsMatchEvent || (first.Command, second.Command) is ("CHAT.SEND", "CHAT.MSG")))
                || MatchesInEitherOrder(HasCommand("BALANCE_CHANGED"), static frame => frame.IsMatchEvent)
                || MatchesInEitherOrder(HasCommand("SHOW_PLAYER_CARD"), static frame => frame.Command is "DROP" or "GAMEOVER")
                || (CanTurnStartBeforeDeal && MatchesInEitherOrder(static frame => frame.IsTurnStart, HasCommand("START_MATCH")))
                || (getScene() == "TLMN" && MatchesInEitherOrder(static frame => frame.IsTurnStart, HasCommand("MOVE"))));

        bool MatchesInEitherOrder(Predicate<Frame> firstCondition, Predicate<Frame> secondCondition) => !first.IsReply && ((firstCondition(first) && secondCondition(second)) || (firstCondition(second) && secondCondition(first)));

        static Predicate<Frame> HasCommand(string command) => frame => frame.Command == command;
    }

    // ---- unused fields

    private byte[] TryChangeUnusedFields(string command, byte[] frame, bool isReply)
    {
        try
        {
            return ChangeUnusedFields(command, frame, isReply);
        }
        catch (InvalidFrameException)
        {
            return frame; // an invalid frame is passed on unchanged
        }
    }

    private byte[] ChangeUnusedFields(string command, byte[] frame, bool isReply)
    {
        const int DurationOffset = 5, TextOffset = 3;
        byte[] changedFrame = [.. frame];
        switch (command)
        {
            case "GET_TABLE_DATA_EX" when isReply && frame is [_, _, 0, ..] && ReadCommonTableData(frame) is { Table: { } table, Length: var commonLength }:
                if (changedFrame.AsSpan(0, commonLength).IndexOf("\x04wait"u8) is >= 0 and var nameOffset)
                {
                    "idle"u8.CopyTo(changedFrame.AsSpan(nameOffset + 1));
                }

                if (table.IsPlaying && table.CurrentStateId == waitStateId)
                {
                    changedFrame[commonLength - 2] = (byte)random.Next(2); // states 0 and 1 exist at every table and also mean that the player cannot act
                }

                return table.IsPlaying || getScene() is "XocDia" or "Chan" ? changedFrame : changedFrame[..commonLength]; // between matches, the data of most games can end here
            case "START_MATCH" when getScene() is "TLMN" or "Phom" or "MauBinh":
                return RemoveFaceDownCards(frame);
            case "SET_TURN" when getScene() == "XocDia" && frame.Length == DurationOffset + 2:
                BinaryPrimitives.WriteInt16BigEndian(changedFrame.AsSpan(DurationOffset), (short)random.Next(200));
                break;
            case "RAISE" when !isReply && getScene() == "XiTo" && frame.Length > TextOffset && frame.Length == TextOffset + 1 + frame[TextOffset] + 8:
                byte[] text = "raise"u8[..random.Next(6)].ToArray();
                return [.. frame.AsSpan(0, TextOffset), (byte)text.Length, .. text, .. frame.AsSpan(TextOffset + 1 + frame[TextOffset])];
            case "CAOTHAP.END_GAME" when !isReply && frame.Length > 2:
                changedFrame[2] = (byte)random.Next(256);
                break;
            case "69C.START" or "RIDERIR.START" when isReply && frame is [_, _, 0, ..]:
                changedFrame[FindFreeSpinsWonOffset(frame)] = (byte)random.Next(20);
                break;
            case "RIDERIR.GET_INFO_DETAIL" when isReply && frame is [_, _, 0, _, _, _, _, ..]:
                BinaryPrimitives.WriteInt32BigEndian(changedFrame.AsSpan(^4..), random.Next(20_000));
                break;
        }

        return changedFrame;
    }

    // Removes the groups of face-down cards, because other servers do not always send them.
    private static byte[] RemoveFaceDownCards(byte[] frame)
    {
        IncomingMessage message = new(frame);
        TableSnapshot.SkipPoints(message);
        IGrouping<int, CardGroup>[] board = [.. CardGroup.ReadBoard(message).Where(static group => group.Cards is { Count: > 0 }).GroupBy(static group => group.Slot)];
        return new OutgoingRequest("START_MATCH").WriteByte(0).WriteList(board, static (row, player) =>
            row.WriteByte(player.Key).WriteList([.. player], static (groupRow, group) => groupRow.WriteByte(group.Kind).WriteByte(-1).WriteByteList([.. group.Cards!]))).ToBytes(CommandTable.Standard);
    }

    private static int FindFreeSpinsWonOffset(byte[] frame)
    {
        IncomingMessage reply = new(frame);
        reply.ReadByte();
        reply.ReadList(static cell => cell.ReadByte());
        reply.ReadList(static line => (line.ReadByte(), line.ReadByte(), line.ReadByte()));
        reply.ReadInt();
        int offset = frame.Length - reply.RemainingBytes;
        reply.ReadByte();
        return offset;
    }
}
