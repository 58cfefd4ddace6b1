using System.Globalization;
using System.Runtime.InteropServices;

namespace Korval.CardTable.List;

/// <summary>A table of a zone, as listed by the server.</summary>
internal sealed record ZoneTable(string Number, int BetIndex, int PlayerCount, bool IsClosed)
{
    public static ZoneTable Read(IncomingMessage message)
    {
        int number = message.ReadShort();
        message.ReadString();
        message.ReadByte();
        int betIndex = message.ReadByte();
        int playerCount = message.ReadByte();
        message.ReadByte();
        return new(number.ToString(CultureInfo.InvariantCulture), betIndex, playerCount, IsClosed: message.ReadBool());
    }
}

/// <summary>Finds a seat: enters the zone of the bet, joins or creates a table, and loads the screen of the game.</summary>
internal sealed class SeatFinder : Component
{
    /// <summary>The mode for entering a table as a player, not as a spectator.</summary>
    private const int clientMode = 1;

    /// <summary>If the server does not reply within this time, the player can select another bet.</summary>
    private const double ReplyTimeoutSeconds = 10;

    /// <summary>How many tables are tried before a new one is created.</summary>
    private const int MaxTableAttempts = 5;

    private enum Step { None, Searching, TakingSeat }

    private Step step;
    private int attemptNumber; // increases with each attempt to get a seat, so that replies to earlier attempts can be ignored
    private double lastRequestTime;
    private bool hasTriedToRejoin; // whether the player has already tried to rejoin the table at which they were disconnected

    /// <summary>Whether the server is assigning a seat to the player. Until it replies, the player cannot select another bet.</summary>
    public bool IsSeatPending => step == Step.TakingSeat;

    /// <summary>Whether a search is running. It ends if no reply arrives in time, unless the server is already assigning a seat.</summary>
    public bool IsSearching => IsSeatPending || (step == Step.Searching && Host.Now - lastRequestTime < ReplyTimeoutSeconds);

    /// <summary>Returns the maximum raise in bets for a table that is created because no other has a free seat.</summary>
    public required Func<int> DefaultMaxRaiseInBets { get; init; }

    private SessionData Session => Host.Get<SessionData>();
    private CardGameInfo Game => Session.table!.Game;

    /// <summary>Prepares the pictures of the table while the player selects a bet.</summary>
    public void PreloadTable()
    {
        Host.Scenes.PreloadPictures(Game.Scene);
        CardDeck.Standard.PreparePictures(Host);
        Host.Pictures.Preload(
            ("places/table-blue", Host.CanvasWidth, Host.CanvasHeight),
            ("places/table-wine", Host.CanvasWidth, Host.CanvasHeight));
    }

    /// <summary>Joins a table with this bet and a free seat. If there is none, creates a table.</summary>
    public void enterTable(BetLevel bet) => EnterZone(bet.Zone, () =>
    {
        OutgoingRequest request = new OutgoingRequest("LIST_ZONE_TABLE").WriteByte(1).WriteAsciiString(FormatNumber(bet.Zone));
        SendEntryRequest(request, tables => onZoneTableList(tables, bet));
    });

    /// <summary>Creates a table with the options that the player has selected.</summary>
    public void createTalbe(BetLevel bet, int seats, int maxBet) =>
        EnterZone(bet.Zone, () => CreateTable(bet, new(seats, maxBet, IsRequestedByPlayer: true)));

    /// <summary>Joins the table to which another player has invited the local player.</summary>
    public void acceptInvitation(BetLevel bet, Invitation invitation)
    {
        BeginAttempt();
        TableLocation table = GetTableLocation(bet) with { Room = invitation.Room, Number = FormatNumber(invitation.Table) };
        getTableData(table, playerCount: 0, invitation.Password);
    }

    private void BeginAttempt()
    {
        attemptNumber++;
        step = Step.Searching;
    }

    /// <summary>Called when the player leaves the table list. Replies that still arrive in the same frame are ignored.</summary>
    public void AbandonAttempt() => attemptNumber++;

    private TableLocation GetTableLocation(BetLevel bet) =>
        new(Game) { ServerPlacesToEnter = 0, Room = bet.Zone, Bet = bet.Amount, BetIndex = bet.Index };

    private void EnterZone(int zone, Action onEntered)
    {
        BeginAttempt();
        OutgoingRequest request = new OutgoingRequest("ENTER_SIBLING_PLACE")
            .WriteAsciiString(FormatNumber(zone)).WriteString("").WriteByte(0);
        SendEntryRequest(request, _ => onEntered());
    }

    /// <param name="onFailed">Called after a refusal, to try something else. If null, a message appears and the search ends.</param>
    private void SendEntryRequest(OutgoingRequest request, Action<IncomingMessage> onReply, Action? onFailed = null)
    {
        int currentAttempt = attemptNumber;
        lastRequestTime = Host.Now;
        this.Send(request, reply => RunUnlessAbandoned(() => onReply(reply)), onFailed: () => RunUnlessAbandoned(() =>
        {
            step = Step.Searching;
            if (onFailed != null && Host.Get<RequestSender>().Socket.IsConnected)
            {
                onFailed();
            }
            else
            {
                step = Step.None;
            }
        }), hidesErrors: onFailed != null);

        void RunUnlessAbandoned(Action action)
        {
            if (currentAttempt == attemptNumber)
            {
                action();
            }
        }
    }

    private void onZoneTableList(IncomingMessage reply, BetLevel bet)
    {
        string? interruptedTable = Session.FindTableNumberToRejoin(Game, bet.Index);
        List<ZoneTable> freeTables = reply.ReadList(reply.ReadInt(), ZoneTable.Read);
        freeTables.RemoveAll(table =>
            table.IsClosed || table.BetIndex != bet.Index || (table.PlayerCount >= Game.Seats && table.Number != interruptedTable));
        Host.Random.Shuffle(CollectionsMarshal.AsSpan(freeTables));
        TryNextTable(bet, new(freeTables.OrderByDescending(table => table.Number == interruptedTable).Take(MaxTableAttempts)));
    }

    // Tries the tables one after the other, because another player may take the last free seat first, and finally creates a new table.
    // If the player's first attempt to rejoin an interrupted match fails, the search ends instead, so that they can try again.
    private void TryNextTable(BetLevel bet, Queue<ZoneTable> freeTables)
    {
        string? interruptedTable = Session.FindTableNumberToRejoin(Game, bet.Index);
        if (freeTables.TryDequeue(out ZoneTable? nextTable))
        {
            bool isInterruptedTable = nextTable.Number == interruptedTable;
            bool canTryOthers = !isInterruptedTable || hasTriedToRejoin;
            hasTriedToRejoin |= isInterruptedTable;

            // The server may still count the disconnected player, so their table can seem full.
            int playerCount = isInterruptedTable ? 0 : nextTable.PlayerCount;
            TableLocation table = GetTableLocation(bet) with { Number = nextTable.Number };
            getTableData(table, playerCount, password: "", onFailed: canTryOthers ? () => TryNextTable(bet, freeTables) : null);
        }
        else
        {
            if (interruptedTable != null)
            {
                Session.LastDisconnectedTable = null; // the table no longer exists, or does not let the player rejoin
            }

            CreateTable(bet, new(Game.Seats, DefaultMaxRaiseInBets(), IsRequestedByPlayer: false));
        }
    }

    private void getTableData(TableLocation table, int playerCount, string password, Action? onFailed = null) =>
        SendEntryRequest(new OutgoingRequest("GET_TABLE_DATA").WriteAsciiString(table.ServerPath), reply =>
        {
            TableLocation tableWithOptions = ReadTableOptions(table, reply);
            if (onFailed != null && playerCount >= tableWithOptions.Seats)
            {
                onFailed();
            }
            else
            {
                requestEnterPlace(tableWithOptions with { ClientMode = clientMode }, password, onFailed);
            }
        }, onFailed);

    // The reply lists the players of the table, followed by the options with which the table was created.
    private static TableLocation ReadTableOptions(TableLocation location, IncomingMessage reply)
    {
        reply.ReadAsciiString();
        for (int players = reply.ReadByte(); players > 0; players--)
        {
            reply.Skip("8aa28881");
        }

        for (int attributes = reply.ReadByte(); attributes > 0; attributes--)
        {
            string name = reply.ReadAsciiString();
            string value = reply.ReadString();
            if (int.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out int number))
            {
                location = name switch
                {
                    "maxBet" => location with { MaxBetMultiplier = number },
                    "maxNumberOfSlot" when number > 0 && number < location.Game.Seats => location with { Seats = number },
                    _ => location,
                };
            }
        }

        return location;
    }

    private void requestEnterPlace(TableLocation table, string password, Action? onFailed)
    {
        step = Step.TakingSeat;
        OutgoingRequest request = new OutgoingRequest("ENTER_PLACE")
            .WriteAsciiString(table.ServerPath).WriteString(password).WriteByte(clientMode);
        SendEntryRequest(request, _ => openGameScene(table), onFailed);
    }

    // The player who creates a table already has a seat there, so no further request is necessary.
    private void CreateTable(BetLevel bet, TableOptions options)
    {
        step = Step.TakingSeat;
        OutgoingRequest request = new OutgoingRequest("CREATE_RULE").WriteByte(bet.Index);
        Game.WriteTableOptions(request, options);
        SendEntryRequest(request, reply =>
        {
            string number = reply.ReadAsciiString();
            if (number.Length > 0)
            {
                openGameScene(GetTableLocation(bet) with
                {
                    Number = number,
                    MaxBetMultiplier = Game.HasRaiseLimit ? options.MaxBetMultiplier : 0,
                    Seats = options.Seats,
                });
            }
            else
            {
                step = Step.None;
            }
        });
    }

    private void openGameScene(TableLocation table)
    {
        Session.table = table;
        Host.Scenes.Load(Game.Scene);
    }

    private static string FormatNumber(int value) => value.ToString(CultureInfo.InvariantCulture);
}
