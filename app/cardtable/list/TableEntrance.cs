using System.Globalization;
using System.Runtime.InteropServices;

namespace Korval.CardTable.List;

/// <summary>
/// Takes the player from a bet, an invitation or the panel for a new table to a seat: it enters the zone of the bet, joins or
/// creates a table, and loads the screen of the game.
/// </summary>
internal sealed class TableEntrance : Component
{
    /// <summary>The mode for entering a table as a player, not as a spectator.</summary>
    private const int clientMode = 1;

    /// <summary>If the server has not replied after this time, the player can select another bet.</summary>
    private const double StepTimeoutSeconds = 10;

    /// <summary>How many tables are tried before a new one is created.</summary>
    private const int MaxTableAttempts = 5;

    // Replies that belong to an earlier attempt are ignored.
    private int attemptNumber;
    private double lastRequestTime;
    private bool hasTriedToReturn; // whether the player has already tried to rejoin the table at which they were disconnected

    /// <summary>Whether the server is assigning a seat to the player. Nothing else can be selected until it replies.</summary>
    public bool IsSeatPending { get; private set; }

    /// <summary>Whether the client is looking for a seat and the server has replied recently.</summary>
    public bool IsEntering
    {
        get => field && (IsSeatPending || Host.Now - lastRequestTime < StepTimeoutSeconds);
        private set;
    }

    /// <summary>Returns the maximum raise for a table that is created because no other has a free seat, in bets.</summary>
    public required Func<int> DefaultMaxRaiseInBets { get; init; }

    private SessionData Session => Host.Get<SessionData>();
    private CardGameInfo Game => Session.table!.Game;

    /// <summary>Prepares the pictures of the table while the player selects a bet.</summary>
    public void PreloadTable()
    {
        Host.Scenes.PreparePictures(Game.Scene);
        CardDeck.Standard.PreparePictures(Host);
        Host.Pictures.Preload(("places/table-blue", Host.CanvasWidth, Host.CanvasHeight), ("places/table-wine", Host.CanvasWidth, Host.CanvasHeight));
    }

    /// <summary>Joins a table with this bet and a free seat, or creates one.</summary>
    public void enterTable(BetLevel bet) => EnterZone(bet.Zone, () =>
        SendStep(new OutgoingRequest("LIST_ZONE_TABLE").WriteByte(1).WriteAsciiString(FormatNumber(bet.Zone)), tables => onZoneTableList(tables, bet)));

    /// <summary>Creates a table with the options that the player has selected.</summary>
    public void createTalbe(BetLevel bet, int seats, int maxBet) => EnterZone(bet.Zone, () => CreateTable(bet, new(seats, maxBet, IsRequestedByPlayer: true)));

    /// <summary>Joins the table to which another player has invited the local player.</summary>
    public void acceptInvitation(BetLevel bet, Invitation invitation)
    {
        BeginAttempt();
        getTableData(GetTableLocation(bet) with { Room = invitation.Zone, Number = FormatNumber(invitation.Table) }, playerCount: 0, invitation.Password);
    }

    private void BeginAttempt()
    {
        attemptNumber++;
        IsEntering = true;
    }

    /// <summary>Called when the player leaves the table list. Replies that still arrive in the same frame are ignored.</summary>
    public void AbandonAttempt() => attemptNumber++;

    private void EndAttempt() => IsEntering = IsSeatPending = false;

    private TableLocation GetTableLocation(BetLevel bet) => new(Game) { PlacesToEnter = 0, Room = bet.Zone, Bet = bet.Amount, BetIndex = bet.Index };

    private void EnterZone(int zone, Action onEntered)
    {
        BeginAttempt();
        SendStep(new OutgoingRequest("ENTER_SIBLING_PLACE").WriteAsciiString(FormatNumber(zone)).WriteString("").WriteByte(0), _ => onEntered());
    }

    /// <param name="request">The next request on the way to a seat.</param>
    /// <param name="onReply">Continues after the reply.</param>
    /// <param name="onFailed">Tries something else. Without it a refusal shows a message and ends the search.</param>
    private void SendStep(OutgoingRequest request, Action<IncomingMessage> onReply, Action? onFailed = null)
    {
        int currentAttempt = attemptNumber;
        lastRequestTime = Host.Now;
        this.Send(request, reply => RunIfCurrent(() => onReply(reply)), onFailed: () => RunIfCurrent(() =>
        {
            IsSeatPending = false;
            if (onFailed != null && Host.Get<RequestSender>().Socket.IsConnected)
            {
                onFailed();
            }
            else
            {
                EndAttempt();
            }
        }), hidesErrors: onFailed != null);

        void RunIfCurrent(Action step)
        {
            if (currentAttempt == attemptNumber)
            {
                step();
            }
        }
    }

    private void onZoneTableList(IncomingMessage reply, BetLevel bet)
    {
        List<(int Table, int PlayerCount)> freeTables = [];
        string? ownTable = Session.FindDisconnectedTable(Game, bet.Index);
        for (int remaining = reply.ReadInt(); remaining > 0; remaining--)
        {
            int table = reply.ReadShort();
            reply.ReadString();
            reply.ReadByte();
            int level = reply.ReadByte(), playerCount = reply.ReadByte();
            reply.ReadByte();
            bool isClosed = reply.ReadBool();
            if (!isClosed && level == bet.Index && (playerCount < Game.Seats || FormatNumber(table) == ownTable))
            {
                freeTables.Add((table, playerCount));
            }
        }

        Host.Random.Shuffle(CollectionsMarshal.AsSpan(freeTables));
        TryNextTable(bet, new(freeTables.OrderByDescending(table => FormatNumber(table.Table) == ownTable).Take(MaxTableAttempts)));
    }

    // Tries the tables one after the other, because another player may take the last seat first, and finally creates a new table. A
    // player who was disconnected during a match first gets a second attempt at their own table, where their cards are.
    private void TryNextTable(BetLevel bet, Queue<(int Table, int PlayerCount)> freeTables)
    {
        string? ownTable = Session.FindDisconnectedTable(Game, bet.Index);
        if (freeTables.TryDequeue(out (int Table, int PlayerCount) next))
        {
            bool isOwnTable = FormatNumber(next.Table) == ownTable;
            bool canTryOthers = !isOwnTable || hasTriedToReturn;
            hasTriedToReturn |= isOwnTable;
            int playerCount = isOwnTable ? 0 : next.PlayerCount; // the server may count the disconnected player
            getTableData(GetTableLocation(bet) with { Number = FormatNumber(next.Table) }, playerCount, password: "", onFailed: canTryOthers ? () => TryNextTable(bet, freeTables) : null);
        }
        else
        {
            if (ownTable != null)
            {
                Session.LastDisconnectedTable = null; // the table is closed, or does not let the player rejoin
            }

            CreateTable(bet, new(Game.Seats, DefaultMaxRaiseInBets(), IsRequestedByPlayer: false));
        }
    }

    private void getTableData(TableLocation table, int playerCount, string password, Action? onFailed = null) =>
        SendStep(new OutgoingRequest("GET_TABLE_DATA").WriteAsciiString(table.Path), reply =>
        {
            TableLocation tableWithRules = ReadTableRules(table, reply);
            if (onFailed != null && playerCount >= tableWithRules.Seats)
            {
                onFailed();
            }
            else
            {
                requestEnterPlace(tableWithRules with { ClientMode = clientMode }, password, onFailed);
            }
        }, onFailed);

    // The options chosen by the player who created the table follow the list of its players.
    private static TableLocation ReadTableRules(TableLocation location, IncomingMessage table)
    {
        table.ReadAsciiString();
        for (int players = table.ReadByte(); players > 0; players--)
        {
            table.Skip("8aa28881");
        }

        for (int attributes = table.ReadByte(); attributes > 0; attributes--)
        {
            string name = table.ReadAsciiString(), value = table.ReadString();
            if (int.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out int number))
            {
                location = name switch
                {
                    "maxBet" => location with { BetLimitInBets = number },
                    "maxNumberOfSlot" when number > 0 && number < location.Game.Seats => location with { Seats = number },
                    _ => location,
                };
            }
        }

        return location;
    }

    private void requestEnterPlace(TableLocation table, string password, Action? onFailed)
    {
        IsSeatPending = true;
        SendStep(new OutgoingRequest("ENTER_PLACE").WriteAsciiString(table.Path).WriteString(password).WriteByte(clientMode), _ => openGameScene(table), onFailed);
    }

    // The player who creates a table already has a seat there, so no further request is necessary.
    private void CreateTable(BetLevel bet, TableOptions options)
    {
        IsSeatPending = true;
        OutgoingRequest request = new OutgoingRequest("CREATE_RULE").WriteByte(bet.Index);
        Game.WriteTableOptions(request, options);
        SendStep(request, reply =>
        {
            string number = reply.ReadAsciiString();
            if (number.Length > 0)
            {
                openGameScene(GetTableLocation(bet) with { Number = number, BetLimitInBets = Game.HasRaiseLimit ? options.BetLimitInBets : 0, Seats = options.Seats });
            }
            else
            {
                EndAttempt();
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
