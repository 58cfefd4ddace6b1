using System.Globalization;

namespace Korval.CardTable.List;

/// <summary>
/// The way from a bet, an invitation or the create panel to a seat: into the bet's zone, to a table that is there or to
/// a new one, and on to the game's own screen.
/// </summary>
internal sealed class TableEntrance : Component
{
    /// <summary>Players, not watchers, come through here.</summary>
    private const int clientMode = 1;

    // Replies to an earlier attempt lead nowhere once the player has chosen anew.
    private int attempt;

    /// <summary>The server is giving the player a seat: from here on nothing else may be chosen.</summary>
    public bool SeatAwaited { get; private set; }

    /// <summary>The maximum that a new table gets when none has a free seat.</summary>
    public required Func<int> Maximum { get; init; }

    private SessionData Session => Host.Get<SessionData>();
    private CardGameInfo Game => Session.table!.Game;

    /// <summary>While the player chooses a bet, the pictures of the table are made.</summary>
    public void PrepareTable()
    {
        Host.Scenes.Prepare(Game.Scene);
        CardDeck.Playing.Prepare(Host);
        Host.Pictures.Prepare(("places/table-blue", Host.CanvasWidth, Host.CanvasHeight), ("places/table-wine", Host.CanvasWidth, Host.CanvasHeight));
    }

    /// <summary>Any table of a bet that has a free seat, or a new one.</summary>
    public void enterTable(BetLevel bet) => EnterZone(bet.Zone, () =>
        Ask(new OutgoingRequest("LIST_ZONE_TABLE").WriteByte(1).WriteAsciiString(Number(bet.Zone)), tables => onZoneTableList(tables, bet)));

    /// <summary>A new table, as wished.</summary>
    public void createTalbe(BetLevel bet, int seats, int maximum) => EnterZone(bet.Zone, () => Create(bet, new(seats, maximum, Chosen: true)));

    /// <summary>The table of a player who has asked the own one to it.</summary>
    public void acceptInvitation(BetLevel bet, Invitation invitation)
    {
        Begin();
        getTableData(TableOf(bet) with { Room = invitation.Zone, Number = Number(invitation.Table) }, invitation.Password);
    }

    private void Begin()
    {
        attempt++;
        Session.CutFrom = null;
    }

    private TablePlace TableOf(BetLevel bet) => new(Game) { PlacesAhead = 0, Room = bet.Zone, Bet = bet.Amount, Level = bet.Index };

    private void EnterZone(int zone, Action then)
    {
        Begin();
        Ask(new OutgoingRequest("ENTER_SIBLING_PLACE").WriteAsciiString(Number(zone)).WriteString("").WriteByte(0), _ => then());
    }

    private void Ask(OutgoingRequest request, Action<IncomingMessage> answer)
    {
        int mine = attempt;
        this.Send(request, reply => IfMine(() => answer(reply)), lost: () => IfMine(() => SeatAwaited = false));

        void IfMine(Action step)
        {
            if (mine == attempt)
            {
                step();
            }
        }
    }

    private void onZoneTableList(IncomingMessage reply, BetLevel bet)
    {
        List<int> free = [];
        for (int left = reply.ReadInt(); left > 0; left--)
        {
            int table = reply.ReadShort();
            reply.ReadString();
            reply.ReadByte();
            int level = reply.ReadByte(), seated = reply.ReadByte();
            reply.ReadByte();
            bool isClosed = reply.ReadBool();
            if (!isClosed && level == bet.Index && seated < Game.Seats)
            {
                free.Add(table);
            }
        }

        if (free.Count > 0)
        {
            getTableData(TableOf(bet) with { Number = Number(free[Host.Random.Next(free.Count)]) }, password: "");
        }
        else
        {
            Create(bet, new(Game.Seats, Maximum(), Chosen: false));
        }
    }

    private void getTableData(TablePlace table, string password) =>
        Ask(new OutgoingRequest("GET_TABLE_DATA").WriteAsciiString(table.Path), reply =>
        {
            Dictionary<string, int> rules = RulesOf(reply);
            requestEnterPlace(table with { Maximum = rules.GetValueOrDefault("maxBet"), Seats = rules.GetValueOrDefault("maxNumberOfSlot"), ClientMode = clientMode }, password);
        });

    // What its founder chose, as far as it is a number.
    private static Dictionary<string, int> RulesOf(IncomingMessage table)
    {
        Dictionary<string, int> rules = [];
        table.ReadAsciiString();
        for (int players = table.ReadByte(); players > 0; players--)
        {
            table.ReadLong();
            table.ReadAsciiString();
            table.ReadAsciiString();
            table.ReadShort();
            table.ReadLong();
            table.ReadLong();
            table.ReadLong();
            table.ReadByte();
        }

        for (int attributes = table.ReadByte(); attributes > 0; attributes--)
        {
            string name = table.ReadAsciiString(), value = table.ReadString();
            if (int.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out int number))
            {
                rules[name] = number;
            }
        }

        return rules;
    }

    private void requestEnterPlace(TablePlace table, string password)
    {
        SeatAwaited = true;
        Ask(new OutgoingRequest("ENTER_PLACE").WriteAsciiString(table.Path).WriteString(password).WriteByte(clientMode), _ => openGameScene(table));
    }

    // Whoever creates a table sits at it: nothing more needs to be entered.
    private void Create(BetLevel bet, TableWish wish)
    {
        SeatAwaited = true;
        OutgoingRequest request = new OutgoingRequest("CREATE_RULE").WriteByte(bet.Index);
        Game.WriteWish(request, wish);
        Ask(request, reply =>
        {
            string number = reply.ReadAsciiString();
            if (number.Length > 0)
            {
                openGameScene(TableOf(bet) with { Number = number, Maximum = Game.HasMaximum ? wish.Maximum : 0, Seats = Game.HasTwoSizes ? wish.Seats : 0 });
            }
            else
            {
                SeatAwaited = false;
            }
        });
    }

    private void openGameScene(TablePlace table)
    {
        Session.table = table;
        Host.Scenes.Load(Game.Scene);
    }

    private static string Number(int value) => value.ToString(CultureInfo.InvariantCulture);
}
