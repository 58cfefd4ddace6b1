using Korval.MiniGames;

namespace Korval.Reels;

/// <summary>
/// A large slot: five reels, twenty lines, free spins and a bonus game, on a screen of its own. The games differ in the
/// room around the machine, in their bonus, and in some times.
/// </summary>
public abstract class SlotGame : MiniGame
{
    private const double Breath = 0.34, LineShown = 2;

    private Routine? showing, asking;
    private bool impatient;
    private int played;

    /// <summary>Won by the free spins that he has seen begin.</summary>
    private long? freeGold;

    /// <param name="askAfter">Seconds from the press to the request, while the reels already turn.</param>
    protected SlotGame(double askAfter = 0) => Turns = new()
    {
        AskAfter = askAfter,
        Request = Request,
        Read = SlotSpin.Read,
        Begin = Begin,
        Show = Show,
        End = End,
        Pause = spin => Math.Max(0, Math.Max(NextSpin(spin) - ControlsBack(spin), Sum.Read - Host.Now)),
        Stops = static spin => spin.Jackpot,
        AutomaticChanged = on => Strip.ShowAutomatic(on),
    };

    /// <summary>What the player plays for.</summary>
    public Stake Stake { get; } = new(PayLines.Count);

    /// <summary>What the server pays for, as it says it.</summary>
    public IReadOnlyList<SlotPrize> Prizes { get; private set; } = [];

    public Turns<SlotSpin> Turns { get; }

    // The machine, filled in by its look.
    public ReelSet Reels { get; internal set; } = null!;
    internal SlotStrip Strip { get; set; } = null!;
    internal LineMarks Marks { get; set; } = null!;
    internal LineColours Colours { get; set; } = null!;
    internal Action OpenBets { get; set; } = null!;
    internal LineChoice Lines { get; set; } = null!;
    internal WinSum Sum { get; set; } = null!;
    internal PotLabel Pot { get; set; } = null!;

    // ---- what a game says of itself

    /// <summary>Its commands begin with it.</summary>
    protected abstract string Command { get; }

    protected abstract string Music { get; }

    protected virtual string WinSound => "win_3";

    /// <summary>So long all winning lines are shown, and then each of them alone.</summary>
    protected virtual double LinesTogether => 2;
    protected virtual double EachLine => 1.2;

    /// <summary>Seconds from the result to the bonus that it has brought.</summary>
    protected virtual double BonusOpens => 2.2;

    /// <summary>Seconds from the result to the next automatic spin.</summary>
    protected virtual double NextSpin(SlotSpin spin) => spin.BigWin || spin.Jackpot ? 5.4 : spin.Lines.Count > 0 ? 2.4 : 0.5;

    /// <summary>Seconds from the result until the player can go on; a press on the button makes them shorter.</summary>
    protected virtual double ControlsBack(SlotSpin spin) =>
        spin.BigWin || spin.Jackpot ? 0.5 : spin.Won == 0 || spin.Free > 0 ? 0 : WinSum.Seconds;

    /// <summary>Another stake has been chosen, or trial play: how many free spins he has there goes into the stake.</summary>
    protected virtual void OnBet() { }

    /// <summary>Whether he can play for this stake. If not, he has been told why.</summary>
    protected virtual bool CanPlay() => true;

    /// <summary>Hides the symbols until the answer is there: the reels turn.</summary>
    protected virtual void Turn() => Reels.Turn();

    /// <summary>Shows the new symbols.</summary>
    protected virtual IEnumerator<Wait> Rest(SlotSpin spin)
    {
        yield return Reels.Rest(spin.Symbols);
        yield return Reels.Hurried ? 0 : Breath;
    }

    /// <summary>There was no answer: the old symbols come back. Nothing may be started here.</summary>
    protected virtual void PutBack() => Reels.Rest();

    /// <summary>The reels set out, and all that told of the last win has to go.</summary>
    protected virtual void OnSpin() { }

    /// <summary>The reels rest.</summary>
    protected virtual void OnResult(SlotSpin spin) { }

    /// <summary>Shows a jackpot or a big win until the next spin stops it.</summary>
    protected abstract IEnumerator<Wait> Celebrate(SlotSpin spin);

    /// <summary>The key of the game that a spin can bring.</summary>
    protected abstract string Bonus { get; }

    /// <summary>What its bonus is called.</summary>
    protected abstract string BonusName { get; }

    protected virtual bool BringsBonus(SlotSpin spin) => spin.Bonus > 0;

    /// <summary>Plays the bonus that a spin has brought.</summary>
    protected virtual IEnumerator<Wait> PlayBonus(SlotSpin spin) => Host.Get<Bonuses>().Play(Node, Bonus, new(played, spin.Bonus, spin.Trial));

    // ---- coming and going

    /// <summary>The server has changed something: the next choice of a stake begins the game anew.</summary>
    protected internal bool IsOutdated { get; protected set; }

    /// <summary>Opens the choice of stakes.</summary>
    internal void ChooseBet()
    {
        if (IsOutdated)
        {
            Host.Scenes.Load(Host.Scenes.Name);
        }
        else
        {
            if (Stake.Bets.Count == 0)
            {
                AskBets();
            }

            OpenBets();
        }
    }

    protected override void OnCreated()
    {
        (int Bet, bool Trial) before = default;
        Stake.Changed.Listen(UntilDestroyed, stake =>
        {
            if (before != (stake.Bet, stake.Trial))
            {
                before = (stake.Bet, stake.Trial);
                freeGold = null;
                Pot.Bet = stake.Bet;
                OnBet();
            }
        });
    }

    protected override void OnStart()
    {
        Host.Get<SoundManager>().PlayBackgroundSound(Music);
        Reels.Show([.. Enumerable.Range(0, PayLines.Reels * PayLines.Rows).Select(cell => 4 * (cell / PayLines.Rows) + cell % PayLines.Rows).Select(mixed => mixed % Reels.Kinds)]);
        Reels.Stopped = _ => Host.Sounds.Play("card_drop");
        foreach (WinBoard board in Node.All<WinBoard>(hiddenToo: true))
        {
            board.Prepare();
        }

        OpenBets(); // nobody plays for a sum that he has not seen
    }

    protected override void Join() => AskBets();

    /// <summary>The stakes are on their way.</summary>
    internal bool IsAsking => asking is { Done: false };

    /// <summary>Asks for the stakes, unless they are on their way.</summary>
    public void AskBets()
    {
        if (!IsAsking)
        {
            asking = AskInfo();
        }
    }

    /// <summary>Which stakes there are, and what the symbols bring.</summary>
    public Routine AskInfo(Action? told = null) => this.Ask(new OutgoingRequest(Command + ".GET_INFO"), answer =>
    {
        List<int> bets = answer.ReadList(answer.ReadByte(), static bet => bet.ReadInt());
        Prizes = answer.ReadList(answer.ReadByte(), SlotPrize.Read);
        Offer(bets);
        told?.Invoke();
    });

    /// <summary>The server has said for what one can play.</summary>
    protected virtual void Offer(IReadOnlyList<int> bets) => Stake.Bets = bets;

    /// <summary>Plays for nothing from now on.</summary>
    public virtual void Try()
    {
        Turns.Automatic = false;
        Stake.Bet = Stake.Bets[^1];
        Stake.Trial = true;
    }

    /// <summary>The player wants to go.</summary>
    protected internal virtual void Back() => Close();

    /// <summary>He wants more Gold, on a screen that comes over this one: only when he could go as well.</summary>
    internal void Recharge()
    {
        if (StaysFor is { Length: > 0 } reason)
        {
            Say(reason);
        }
        else
        {
            Host.Get<Doors>().Open(Door.Recharge);
        }
    }

    // ---- a spin

    /// <summary>The round button: turns the reels, or makes short work of those that turn.</summary>
    internal void Spin()
    {
        if (Turns.Busy)
        {
            impatient = Reels.AtRest;
            Reels.Hurry();
        }
        else
        {
            Turns.Start();
        }
    }

    private OutgoingRequest? Request()
    {
        if (Stake.IsEmpty)
        {
            if (Stake.Bet == 0)
            {
                ChooseBet();
            }
            else
            {
                Say("Chọn ít nhất một dòng", Toast.Hint);
            }

            return null;
        }

        if (!CanPlay())
        {
            return null;
        }

        played = Stake.Free?.Bet ?? Stake.Bet; // the last free spin leaves no other trace of it
        return Stake.Write(new OutgoingRequest(Command + ".START")).WriteBool(Stake.Trial).WriteString(Key).WriteByte(1);
    }

    private void Begin()
    {
        showing?.Stop();
        Sum.Hide();
        Marks.Won = [];
        OnSpin();
        Strip.ShowWin(0);
        Host.Get<SoundManager>().PlayUISound("spin");
        Turn();
    }

    private IEnumerator<Wait> Show(SlotSpin spin)
    {
        impatient = false;
        yield return UntilDisabled.Run(Rest(spin));

        double rested = Host.Now;
        if (!spin.Trial)
        {
            freeGold = Stake.Free != null ? freeGold + spin.Won : spin.FreeWon > 0 ? 0 : null;
            Stake.CountFree(spin.Free);
        }

        OnResult(spin);
        Turns.Told();
        if (spin.Lines.Count > 0)
        {
            ShowLines(spin.Lines);
        }

        if (spin.Jackpot || spin.BigWin)
        {
            Strip.ShowWin(spin.Won);
            showing = UntilDisabled.Run(Celebrate(spin));
        }
        else
        {
            showing = UntilDisabled.Run(ShowWin(spin));
        }

        bool plays = BringsBonus(spin);
        yield return Wait.Until(() => impatient || Host.Now >= rested + (plays ? BonusOpens : ControlsBack(spin)));
        if (plays)
        {
            showing.Stop();
            yield return Wait.Until(() => Host.Windows.IsSeen(Node));
            yield return UntilDisabled.Run(PlayBonus(spin));
        }
    }

    // None: refused or lost, and the old symbols come back.
    private void End(SlotSpin? spin)
    {
        if (spin == null)
        {
            PutBack();
        }
    }

    private IEnumerator<Wait> ShowWin(SlotSpin spin)
    {
        SoundManager sounds = Host.Get<SoundManager>();
        sounds.PlayEffectSound(spin.Lines.Count > 0 ? WinSound : "missed");
        Sum.Show(spin.Won, Besides(spin), () => Strip.ShowWin(spin.Won));

        yield return LinesTogether;
        foreach (WonLine line in Turns.Automatic ? [] : spin.Lines)
        {
            sounds.PlayEffectSound($"win_line_{Host.Random.Next(1, 6)}");
            ShowLines([line]);
            yield return EachLine;
        }
    }

    // What makes the next minutes different has to be said, and what the free ones were worth.
    private string? Besides(SlotSpin spin) =>
        BringsBonus(spin) ? BonusName + "!"
        : spin.Trial ? null
        : spin.FreeWon > 0 ? $"+{spin.FreeWon} lượt miễn phí"
        : Stake.Free == null && freeGold > 0 ? $"Tổng thưởng +{freeGold:N0}"
        : null;

    private void ShowLines(IReadOnlyList<WonLine> lines)
    {
        IReadOnlyList<int> symbols = Reels.Symbols;
        Reels.ShowLines([.. lines.Select(won => Colours.Way(won.Line) with { Won = [.. PayLines.Cells[won.Line].Where(cell => symbols[cell] == won.Symbol)] })]);
        Marks.Won = [.. lines.Select(static won => won.Line)];
    }

    /// <summary>A press on its mark shows where a line runs.</summary>
    internal void ShowLine(int line)
    {
        if (!Turns.Busy)
        {
            showing?.Stop();
            showing = UntilDisabled.Run(Steps());
        }

        IEnumerator<Wait> Steps()
        {
            Reels.ShowLines([Colours.Way(line) with { Won = [] }]);
            Marks.Won = [line];
            yield return LineShown;
            Reels.Light(null);
            Marks.Won = [];
        }
    }
}

/// <summary>Where lines are chosen.</summary>
/// <param name="All">The path of the button that takes all of them.</param>
internal sealed record LineChoice(Action Open, Action Close, string All);

/// <summary>What so many of a symbol bring; symbols count from 0.</summary>
/// <param name="Text">As the server says it.</param>
public sealed record SlotPrize(int Symbol, int Count, string Text)
{
    private const string Jackpot = "Nổ hũ";

    public bool IsJackpot => Text == Jackpot;

    public static SlotPrize Read(IncomingMessage answer) => new(answer.ReadByte() - 1, answer.ReadByte(), answer.ReadString());
}
