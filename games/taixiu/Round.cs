using Korval.MiniGames;

namespace Korval.Games.TaiXiu;

internal enum Phase { Waiting, Prepare, Bet, SellGate, ShowResult }

/// <summary>What has just happened in the round.</summary>
internal enum Step { Entered, PotsChanged, PhaseBegan, Refunded, Paid, Over }

/// <summary>One side of the game: 0 is Tài (11 and more), 1 is Xỉu.</summary>
internal sealed class Gate
{
    public int Players { get; internal set; }
    public long Pot { get; internal set; }

    /// <summary>What the player himself has bet on it.</summary>
    public long Own { get; internal set; }

    /// <summary>A bet of his is under way.</summary>
    public bool IsAwaited { get; internal set; }
}

/// <summary>
/// The round that all players share, followed from the login on, whether or not the window is open: an event has one
/// listener, and both the window and the floating button need it.
/// </summary>
internal sealed class Round : Component
{
    public const int Tai = 0, Xiu = 1;
    private const int MostResults = 20;

    /// <summary>How long each phase was when the client saw it begin; who enters in the middle hears only what is left.</summary>
    private readonly Dictionary<Phase, int> lengths = new() { [Phase.Bet] = 50 };

    private HouseRound house = null!;
    private bool entered;
    private Routine? entering;

    public Phase Phase { get; private set; }

    /// <summary>When the phase ends, on the host's clock, and how long it is in all.</summary>
    public double Ends { get; private set; }
    public int Length { get; private set; }
    public int Session { get; private set; }

    /// <summary>The server has told how the round stands.</summary>
    public bool IsKnown => Phase != Phase.Waiting || Session > 0;

    /// <summary>New ones in each round.</summary>
    public Gate[] Gates { get; private set; } = [new(), new()];

    /// <summary>The sides that won the latest rounds, newest last.</summary>
    public IReadOnlyList<int> Results { get; private set; } = [];

    /// <summary>The dice and the side that has won, while they are out.</summary>
    public int[]? Dice { get; private set; }
    public int Winner { get; private set; }

    /// <summary>What the round has brought the player, once the server has told.</summary>
    public long? Change { get; private set; }

    /// <summary>What came back of the last refund, and from which side.</summary>
    public (long Gold, int Side) Refund { get; private set; }

    /// <summary>The player wants to lift the bowl himself, also after he has logged in again.</summary>
    public bool IsMolding { get; set; }

    public Signal<Step> News { get; } = new();

    /// <summary>Bets are closed, and the dice have to come. When they are long overdue nothing waits for them any more.</summary>
    public bool AwaitsDice => Phase == Phase.SellGate && Host.Now < Ends + 10;

    public int SecondsLeft => Math.Max(0, (int)Math.Ceiling(Ends - Host.Now - 1e-6));
    public long OwnTotal => Gates[Tai].Own + Gates[Xiu].Own;

    /// <summary>The player has a bet in this round. One that is under way can have been taken, too.</summary>
    public bool CanWin => OwnTotal > 0 || Gates.Any(static gate => gate.IsAwaited);

    protected override void OnCreated()
    {
        house = Host.Get<HouseRound>();
        this.Listen("TAIXIU.UPDATE_POT", OnUpdatePot);
        this.Listen("TAIXIU.PREPARE", OnPrepare);
        this.Listen("TAIXIU.START", OnStart);
        this.Listen("TAIXIU.SELL_GATE", OnSellGate);
        this.Listen("TAIXIU.REFUND", OnRefund);
        this.Listen("TAIXIU.SHOW_RESULT", OnShowResult);
        this.Listen("TAIXIU.DIVIDE_CHIP", OnDivideChip);
        this.Listen("TAIXIU.GAMEOVER", OnGameOver);

        this.AskWhenAwake(() =>
        {
            if (entered)
            {
                Enter();
            }
        });

        // The lobby opens the window after a login. Where it does not, the round is followed all the same.
        Host.Get<ILogin>().LoggedIn.Listen(UntilDestroyed, _ => UntilDestroyed.After(1, () =>
        {
            if (!entered)
            {
                Enter();
            }
        }));
    }

    // ---- coming and going

    /// <summary>Asks how the round stands. The server tells its events only to those who have entered.</summary>
    /// <param name="quiet">The player has not asked for it: a refusal is no news to him.</param>
    public void Enter(bool quiet = false)
    {
        entered = true;
        entering?.Stop();
        entering = this.AskUntilTold(new("TAIXIU.ENTER"), OnEnterReply, quiet: quiet);
    }

    /// <summary>The window closes; the floating button goes on following the round.</summary>
    public void Leave()
    {
        if (Host.Get<RequestSender>().Socket.IsConnected)
        {
            this.Send(new("TAIXIU.EXIT"), quiet: true);
            Enter(quiet: true);
        }
    }

    private void OnEnterReply(IncomingMessage reply)
    {
        string phase = reply.ReadString();
        int seconds = reply.ReadByte();
        (int taiPlayers, int xiuPlayers) = (reply.ReadInt(), reply.ReadInt());
        (long taiPot, long xiuPot, long taiOwn, long xiuOwn) = (reply.ReadLong(), reply.ReadLong(), reply.ReadLong(), reply.ReadLong());
        List<int> results = ReadResults(reply);
        int session = reply.ReadInt();
        if (session < Session)
        {
            return; // the next round has begun since
        }

        foreach ((int side, long own) in (ReadOnlySpan<(int, long)>)[(Tai, taiOwn), (Xiu, xiuOwn)])
        {
            if (session != Session || own != Gates[side].Own)
            {
                SetOwn(side, own);
            }
        }

        (Session, Results) = (session, results);
        SetPots(taiPlayers, xiuPlayers, taiPot, xiuPot);
        Phase now = phase switch
        {
            "prepare" => Phase.Prepare,
            "bet" => Phase.Bet,
            "sellGate" => Phase.SellGate,
            "showResult" => Phase.ShowResult,
            _ => Phase.Waiting,
        };
        if (now == Phase.Prepare)
        {
            ClearRound(); // what is told of bets is still that of the round before
        }
        else if (now != Phase.ShowResult || Phase != now)
        {
            (Dice, Change) = (null, null); // who comes now has not seen them
        }

        SetPhase(now, seconds, Math.Max(seconds, lengths.GetValueOrDefault(now)));
        News.Raise(Step.Entered);
    }

    // ---- what the server tells; each event begins with a byte that says nothing

    private void OnUpdatePot(IncomingMessage note)
    {
        note.ReadByte();
        SetPots(note.ReadInt(), note.ReadInt(), note.ReadLong(), note.ReadLong());
        News.Raise(Step.PotsChanged);
    }

    private void OnPrepare(IncomingMessage note)
    {
        note.ReadByte();
        int seconds = note.ReadByte();
        ClearRound();
        Begin(Phase.Prepare, seconds);
    }

    private void ClearRound() => (Gates, Dice, Change) = ([new(), new()], null, null);

    private void OnStart(IncomingMessage note)
    {
        note.ReadByte();
        (int seconds, int session) = (note.ReadByte(), note.ReadInt());
        if (Phase != Phase.Prepare && session != Session)
        {
            ClearRound(); // it has begun at once
        }

        Session = session;
        Begin(Phase.Bet, seconds);
    }

    private void OnSellGate(IncomingMessage note)
    {
        note.ReadByte();
        int seconds = note.ReadByte();
        Change = null; // what has come until now was of an earlier round
        Begin(Phase.SellGate, seconds);
    }

    /// <summary>The server tells how much of the bet stays.</summary>
    private void OnRefund(IncomingMessage note)
    {
        note.ReadByte();
        (long stays, int side) = (note.ReadLong(), note.ReadByte());
        if (side is Tai or Xiu)
        {
            Refund = (Math.Max(0, Gates[side].Own - stays), side);
            SetOwn(side, stays);
            News.Raise(Step.Refunded);
        }
    }

    /// <summary>The server has told all of it, whatever bets are still to be answered.</summary>
    private void SetOwn(int side, long gold) => Gates[side] = new() { Players = Gates[side].Players, Pot = Gates[side].Pot, Own = gold };

    private void OnShowResult(IncomingMessage note)
    {
        note.ReadByte();
        int[] dice = [note.ReadByte(), note.ReadByte(), note.ReadByte()];
        (int side, int wait) = (note.ReadByte(), note.ReadInt());
        if (side is Tai or Xiu && dice.All(static die => die is >= 1 and <= 6))
        {
            (Dice, Winner) = (dice, side);
        }

        Begin(Phase.ShowResult, wait);
    }

    private void OnDivideChip(IncomingMessage note)
    {
        note.ReadByte();
        Change = note.ReadInt();
        News.Raise(Step.Paid);
    }

    private void OnGameOver(IncomingMessage note)
    {
        note.ReadByte();
        Results = ReadResults(note);
        News.Raise(Step.Over);
    }

    // ---- what the player does

    /// <summary>The gate waits for the answer, but the next round does not: that has new ones.</summary>
    public void Bet(long gold, int side)
    {
        Gate gate = Gates[side];
        gate.IsAwaited = true;
        News.Raise(Step.PotsChanged);
        this.Send(new OutgoingRequest("TAIXIU.BET").WriteLong(gold).WriteByte(side), _ => Settle(gold), lost: () => Settle(0));

        void Settle(long taken)
        {
            gate.Own += taken;
            gate.IsAwaited = false;
            News.Raise(Step.PotsChanged);
        }
    }

    private static List<int> ReadResults(IncomingMessage message) =>
        [.. message.ReadList(static side => side.ReadByte() == Tai ? Tai : Xiu).TakeLast(MostResults)];

    private void SetPots(int taiPlayers, int xiuPlayers, long taiPot, long xiuPot)
    {
        (Gates[Tai].Players, Gates[Xiu].Players) = (taiPlayers, xiuPlayers);
        (Gates[Tai].Pot, Gates[Xiu].Pot) = (taiPot, xiuPot);
    }

    private void Begin(Phase phase, int seconds)
    {
        lengths[phase] = seconds;
        SetPhase(phase, seconds, seconds);
        News.Raise(Step.PhaseBegan);
    }

    private void SetPhase(Phase phase, int seconds, int length)
    {
        Length = Math.Max(0, length);
        (Phase, Ends) = (phase, Host.Now + Math.Max(0, seconds));
        if (phase == Phase.ShowResult && Dice != null)
        {
            house.End(Winner);
        }
        else
        {
            house.Begin(Ends, betting: phase == Phase.Bet);
        }
    }
}
