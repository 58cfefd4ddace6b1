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
    private const double LongestStep = 10;

    /// <summary>How many tables are tried before a new one is opened.</summary>
    private const int MostTables = 5;

    // Replies to an earlier attempt lead nowhere once the player has chosen anew.
    private int attempt;
    private double heard;
    private bool hasTriedBack; // to the table at which his link was cut

    /// <summary>The server is giving the player a seat: from here on nothing else may be chosen.</summary>
    public bool SeatAwaited { get; private set; }

    /// <summary>A way to a seat is being gone, and the server still answers.</summary>
    public bool IsUnderWay
    {
        get => field && (SeatAwaited || Host.Now - heard < LongestStep);
        private set;
    }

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
        getTableData(TableOf(bet) with { Room = invitation.Zone, Number = Number(invitation.Table) }, seated: 0, invitation.Password);
    }

    private void Begin()
    {
        attempt++;
        IsUnderWay = true;
    }

    /// <summary>The player leaves the list, which hears answers until the frame ends.</summary>
    public void Abandon() => attempt++;

    private void End() => IsUnderWay = SeatAwaited = false;

    private TablePlace TableOf(BetLevel bet) => new(Game) { PlacesAhead = 0, Room = bet.Zone, Bet = bet.Amount, Level = bet.Index };

    private void EnterZone(int zone, Action then)
    {
        Begin();
        Ask(new OutgoingRequest("ENTER_SIBLING_PLACE").WriteAsciiString(Number(zone)).WriteString("").WriteByte(0), _ => then());
    }

    /// <param name="request">The next step of the way.</param>
    /// <param name="answer">Goes on from there.</param>
    /// <param name="otherwise">There is another way; without one a refusal is told and ends the search.</param>
    private void Ask(OutgoingRequest request, Action<IncomingMessage> answer, Action? otherwise = null)
    {
        int mine = attempt;
        heard = Host.Now;
        this.Send(request, reply => IfMine(() => answer(reply)), lost: () => IfMine(() =>
        {
            SeatAwaited = false;
            if (otherwise != null && Host.Get<RequestSender>().Socket.IsConnected)
            {
                otherwise();
            }
            else
            {
                End();
            }
        }), quiet: otherwise != null);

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
        List<(int Table, int Seated)> free = [];
        string? his = Session.TableOfCut(Game, bet.Index);
        for (int left = reply.ReadInt(); left > 0; left--)
        {
            int table = reply.ReadShort();
            reply.ReadString();
            reply.ReadByte();
            int level = reply.ReadByte(), seated = reply.ReadByte();
            reply.ReadByte();
            bool isClosed = reply.ReadBool();
            if (!isClosed && level == bet.Index && (seated < Game.Seats || Number(table) == his))
            {
                free.Add((table, seated));
            }
        }

        Host.Random.Shuffle(CollectionsMarshal.AsSpan(free));
        EnterFirst(bet, new(free.OrderByDescending(table => Number(table.Table) == his).Take(MostTables)));
    }

    // Somebody else may have been quicker: then the next one, and at last a new table. But no other has the cards of whoever was
    // cut off: he tries his own once more.
    private void EnterFirst(BetLevel bet, Queue<(int Table, int Seated)> free)
    {
        string? his = Session.TableOfCut(Game, bet.Index);
        if (free.TryDequeue(out (int Table, int Seated) next))
        {
            bool isHis = Number(next.Table) == his;
            bool mayBeElsewhere = !isHis || hasTriedBack;
            hasTriedBack |= isHis;
            int seated = isHis ? 0 : next.Seated; // he can be one of them
            getTableData(TableOf(bet) with { Number = Number(next.Table) }, seated, password: "", otherwise: mayBeElsewhere ? () => EnterFirst(bet, free) : null);
        }
        else
        {
            if (his != null)
            {
                Session.CutFrom = null; // it has gone, or does not take him back
            }

            Create(bet, new(Game.Seats, Maximum(), Chosen: false));
        }
    }

    private void getTableData(TablePlace table, int seated, string password, Action? otherwise = null) =>
        Ask(new OutgoingRequest("GET_TABLE_DATA").WriteAsciiString(table.Path), reply =>
        {
            TablePlace told = WithRules(table, reply);
            if (otherwise != null && seated >= told.Seats)
            {
                otherwise();
            }
            else
            {
                requestEnterPlace(told with { ClientMode = clientMode }, password, otherwise);
            }
        }, otherwise);

    // What its founder has chosen stands behind its players.
    private static TablePlace WithRules(TablePlace place, IncomingMessage table)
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
                place = name switch
                {
                    "maxBet" => place with { Maximum = number },
                    "maxNumberOfSlot" when number > 0 && number < place.Game.Seats => place with { Seats = number },
                    _ => place,
                };
            }
        }

        return place;
    }

    private void requestEnterPlace(TablePlace table, string password, Action? otherwise)
    {
        SeatAwaited = true;
        Ask(new OutgoingRequest("ENTER_PLACE").WriteAsciiString(table.Path).WriteString(password).WriteByte(clientMode), _ => openGameScene(table), otherwise);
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
                openGameScene(TableOf(bet) with { Number = number, Maximum = Game.HasMaximum ? wish.Maximum : 0, Seats = wish.Seats });
            }
            else
            {
                End();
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
