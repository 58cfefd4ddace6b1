using System.Globalization;
using System.Runtime.InteropServices;

namespace Korval.CardTable.List;

/// <summary>
/// The way from a bet, an invitation or the create panel to a seat: into the bet's zone, to a table that is there or to
/// a new one, and on to the game's own screen.
/// </summary>
internal sealed class TableEntrance : Component
{
    /// <summary>Players, not watchers, come through here.</summary>
    private const int clientMode = 1;

    /// <summary>After so many seconds without an answer the player may choose anew.</summary>
    private const double StepTimeoutSeconds = 10;

    /// <summary>How many tables are tried before a new one is opened.</summary>
    private const int MaxTableAttempts = 5;

    // Replies to an earlier attempt lead nowhere once the player has chosen anew.
    private int attemptNumber;
    private double lastRequestTime;
    private bool hasTriedToReturn; // to the table at which his link was cut

    /// <summary>The server is giving the player a seat: from here on nothing else may be chosen.</summary>
    public bool IsSeatPending { get; private set; }

    /// <summary>A way to a seat is being gone, and the server still answers.</summary>
    public bool IsEntering
    {
        get => field && (IsSeatPending || Host.Now - lastRequestTime < StepTimeoutSeconds);
        private set;
    }

    /// <summary>The maximum that a new table gets when none has a free seat.</summary>
    public required Func<int> DefaultMaxRaiseInBets { get; init; }

    private SessionData Session => Host.Get<SessionData>();
    private CardGameInfo Game => Session.table!.Game;

    /// <summary>While the player chooses a bet, the pictures of the table are made.</summary>
    public void PreloadTable()
    {
        Host.Scenes.PreparePictures(Game.Scene);
        CardDeck.Standard.PreparePictures(Host);
        Host.Pictures.Preload(("places/table-blue", Host.CanvasWidth, Host.CanvasHeight), ("places/table-wine", Host.CanvasWidth, Host.CanvasHeight));
    }

    /// <summary>Any table of a bet that has a free seat, or a new one.</summary>
    public void enterTable(BetLevel bet) => EnterZone(bet.Zone, () =>
        SendStep(new OutgoingRequest("LIST_ZONE_TABLE").WriteByte(1).WriteAsciiString(FormatNumber(bet.Zone)), tables => onZoneTableList(tables, bet)));

    /// <summary>A new table, as wished.</summary>
    public void createTalbe(BetLevel bet, int seats, int maxBet) => EnterZone(bet.Zone, () => CreateTable(bet, new(seats, maxBet, IsRequestedByPlayer: true)));

    /// <summary>The table of a player who has asked the own one to it.</summary>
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

    /// <summary>The player leaves the list, which hears answers until the frame ends.</summary>
    public void AbandonAttempt() => attemptNumber++;

    private void EndAttempt() => IsEntering = IsSeatPending = false;

    private TableLocation GetTableLocation(BetLevel bet) => new(Game) { PlacesToEnter = 0, Room = bet.Zone, Bet = bet.Amount, BetIndex = bet.Index };

    private void EnterZone(int zone, Action onEntered)
    {
        BeginAttempt();
        SendStep(new OutgoingRequest("ENTER_SIBLING_PLACE").WriteAsciiString(FormatNumber(zone)).WriteString("").WriteByte(0), _ => onEntered());
    }

    /// <param name="request">The next step of the way.</param>
    /// <param name="onReply">Goes on from there.</param>
    /// <param name="onFailed">There is another way; without one a refusal is told and ends the search.</param>
    private void SendStep(OutgoingRequest request, Action<IncomingMessage> onReply, Action? onFailed = null)
    {
        int mine = attemptNumber;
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
            if (mine == attemptNumber)
            {
                step();
            }
        }
    }

    private void onZoneTableList(IncomingMessage reply, BetLevel bet)
    {
        List<(int Table, int PlayerCount)> free = [];
        string? his = Session.FindDisconnectedTable(Game, bet.Index);
        for (int left = reply.ReadInt(); left > 0; left--)
        {
            int table = reply.ReadShort();
            reply.ReadString();
            reply.ReadByte();
            int level = reply.ReadByte(), seated = reply.ReadByte();
            reply.ReadByte();
            bool isClosed = reply.ReadBool();
            if (!isClosed && level == bet.Index && (seated < Game.Seats || FormatNumber(table) == his))
            {
                free.Add((table, seated));
            }
        }

        Host.Random.Shuffle(CollectionsMarshal.AsSpan(free));
        TryNextTable(bet, new(free.OrderByDescending(table => FormatNumber(table.Table) == his).Take(MaxTableAttempts)));
    }

    // Somebody else may have been quicker: then the next one, and at last a new table. But no other has the cards of whoever was
    // cut off: he tries his own once more.
    private void TryNextTable(BetLevel bet, Queue<(int Table, int PlayerCount)> freeTables)
    {
        string? his = Session.FindDisconnectedTable(Game, bet.Index);
        if (freeTables.TryDequeue(out (int Table, int PlayerCount) next))
        {
            bool isHis = FormatNumber(next.Table) == his;
            bool mayBeElsewhere = !isHis || hasTriedToReturn;
            hasTriedToReturn |= isHis;
            int seated = isHis ? 0 : next.PlayerCount; // he can be one of them
            getTableData(GetTableLocation(bet) with { Number = FormatNumber(next.Table) }, seated, password: "", onFailed: mayBeElsewhere ? () => TryNextTable(bet, freeTables) : null);
        }
        else
        {
            if (his != null)
            {
                Session.LastDisconnectedTable = null; // it has gone, or does not take him back
            }

            CreateTable(bet, new(Game.Seats, DefaultMaxRaiseInBets(), IsRequestedByPlayer: false));
        }
    }

    private void getTableData(TableLocation table, int playerCount, string password, Action? onFailed = null) =>
        SendStep(new OutgoingRequest("GET_TABLE_DATA").WriteAsciiString(table.Path), reply =>
        {
            TableLocation told = ReadTableRules(table, reply);
            if (onFailed != null && playerCount >= told.Seats)
            {
                onFailed();
            }
            else
            {
                requestEnterPlace(told with { ClientMode = clientMode }, password, onFailed);
            }
        }, onFailed);

    // What its founder has chosen stands behind its players.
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

    // Whoever creates a table sits at it: nothing more needs to be entered.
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
