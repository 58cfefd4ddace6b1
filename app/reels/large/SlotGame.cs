using Korval.MiniGames;

namespace Korval.Reels;

/// <summary>
/// A large slot: five reels, twenty lines, free spins and a bonus game, on a screen of its own. The games differ in the
/// room around the machine, in their bonus, and in some times.
/// </summary>
public abstract partial class SlotGame : MiniGame
{
    private readonly FreeTally free;
    private Routine? showing, asking, leaving;
    private bool bringsBonus;
    private Waiting waiting = null!;

    /// <param name="askAfter">Seconds from the press to the request, while the reels already turn.</param>
    protected SlotGame(double askAfter = 0)
    {
        free = new(Stake);
        Turns = new()
        {
            AskAfter = askAfter,
            Request = Request,
            Read = SlotSpin.Read,
            Begin = Begin,
            Show = Show,
            End = End,
            Pause = spin => Math.Max(0, Math.Max(NextSpin(spin) - ControlsBack(spin), Math.Max(Sum.Read, BonusTotal.Read) - Host.Now)),
            Stops = static spin => spin.Jackpot,
            AutomaticChanged = ShowAutomatic,
        };
    }

    /// <summary>What the player plays for.</summary>
    public Stake Stake { get; } = new(PayLines.Count);

    /// <summary>What the server pays for, as it says it.</summary>
    public IReadOnlyList<SlotPrize> Prizes { get; private set; } = [];

    /// <summary>Five of it bring the jackpot; none while the server has not said so.</summary>
    public int? JackpotSymbol => Prizes.FirstOrDefault(static prize => prize.IsJackpot)?.Symbol;

    public Turns<SlotSpin> Turns { get; }

    // The machine, filled in by its look.
    public ReelSet Reels { get; internal set; } = null!;
    internal SlotStrip Strip { get; set; } = null!;
    internal LineMarks Marks { get; set; } = null!;
    internal LineColours Colours { get; set; } = null!;
    internal Action OpenBets { get; set; } = null!;
    internal LineChoice Lines { get; set; } = null!;
    internal WinSum Sum { get; set; } = null!;
    internal BonusTotal BonusTotal { get; set; } = null!;
    internal PotLabel Pot { get; set; } = null!;

    // ---- what a game says of itself

    /// <summary>Its commands begin with it.</summary>
    protected abstract string Command { get; }

    protected abstract string Music { get; }

    protected virtual string WinSound => "win_3";

    /// <summary>How long all winning lines are shown, and then each of them alone.</summary>
    protected virtual double LinesTogether => 2;
    protected virtual double EachLine => 1.2;

    /// <summary>Seconds from the result to the bonus that it has brought.</summary>
    protected virtual double BonusOpens => 2.2;

    /// <summary>Seconds from the result to the next automatic spin.</summary>
    protected virtual double NextSpin(SlotSpin spin) => spin.BigWin || spin.Jackpot ? 5.4 : spin.Lines.Count > 0 ? 2.4 : 0.5;

    /// <summary>Seconds from the result until the player can go on; a press on the button makes them shorter.</summary>
    protected virtual double ControlsBack(SlotSpin spin) =>
        spin.Lines.Count == 0 || spin.Free > 0 ? 0 : spin.BigWin || spin.Jackpot ? 0.5 : WinSum.Seconds;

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
    }

    /// <summary>There was no answer: the old symbols come back. Nothing may be started here.</summary>
    protected virtual void PutBack() => Reels.Rest();

    /// <summary>The reels set out.</summary>
    protected virtual void OnSpin() { }

    /// <summary>The last win is forgotten: whoever was glad of it looks on again.</summary>
    protected virtual void CalmDown() { }

    /// <summary>A reel has stopped.</summary>
    /// <param name="reel">From 0.</param>
    protected virtual void OnStop(int reel) => PlaySound("card_drop");

    /// <summary>The reels rest.</summary>
    protected virtual void OnResult(SlotSpin spin) { }

    /// <summary>Shows a jackpot or a big win until the next spin stops it. If it ends before, the lines are shown one by one.</summary>
    protected abstract IEnumerator<Wait> Celebrate(GreatWin win);

    /// <summary>The key of the game that a spin can bring.</summary>
    protected abstract string Bonus { get; }

    /// <summary>What its bonus is called.</summary>
    protected abstract string BonusName { get; }

    protected virtual bool BringsBonus(SlotSpin spin) => spin.Bonus > 0;

    /// <summary>Plays the bonus that a spin has brought.</summary>
    protected virtual IEnumerator<Wait> PlayBonus(BonusRound round) => Host.Get<Bonuses>().Play(Node, Bonus, round);

    // ---- coming and going

    /// <summary>The server has changed something: the next choice of a stake begins the game anew.</summary>
    protected internal bool IsOutdated { get; protected set; }

    /// <summary>Opens the choice of stakes.</summary>
    internal void ChooseBet()
    {
        if (IsOutdated)
        {
            GoWhenOver(() => Host.Scenes.Load(Host.Scenes.Name), "Trò chơi sẽ mở lại khi lượt quay này kết thúc.");
        }
        else
        {
            leaving?.Stop(); // he stays after all
            if (EndsCount())
            {
                return;
            }

            if (Stake.Bets.Count == 0)
            {
                AskBets();
            }

            OpenBets();
        }
    }

    /// <summary>Opens the choice of lines, which has the marks for itself.</summary>
    internal void ChooseLines()
    {
        leaving?.Stop();
        if (EndsCount())
        {
            return;
        }

        showing?.Stop();
        Reels.Light(null);
        Marks.Won = [];
        Lines.Open();
    }

    protected override void OnCreated()
    {
        (int Bet, bool Trial) before = default;
        Stake.Changed.Listen(UntilDestroyed, stake =>
        {
            if (before != (stake.Bet, stake.Trial))
            {
                before = (stake.Bet, stake.Trial);
                Turns.Automatic = false; // he has said yes to another stake
                Pot.Bet = stake.Bet;
                if (!Turns.Busy)
                {
                    ForgetWin(); // it was won with another one
                }

                OnBet();
            }
        });
    }

    protected override void OnStart()
    {
        Host.Get<SoundManager>().PlayBackgroundSound(Music);
        Reels.Show([.. Enumerable.Range(0, PayLines.Reels * PayLines.Rows).Select(cell => 4 * (cell / PayLines.Rows) + cell % PayLines.Rows).Select(mixed => mixed % Reels.Kinds)]);
        Reels.Stopped = OnStop;
        foreach (WinBoard board in Node.All<WinBoard>(hiddenToo: true))
        {
            board.Prepare();
        }

        OpenBets(); // nobody plays for a sum that he has not seen
    }

    protected override void Join() => AskBets();

    /// <summary>Asks for the stakes, unless they are on their way.</summary>
    public void AskBets()
    {
        if (asking is not { Done: false })
        {
            waiting.Show(Stake.Bets.Count == 0);
            asking = AskInfo();
        }
    }

    /// <summary>What stands in the place of the stakes until they are known, by its middle.</summary>
    public Node StakesToCome(float x, float y) => Waiting.Make(Box.InDisc(x, y, 30)).As(out waiting);

    private void ShowMissing() => waiting.Offer(Stake.Bets.Count == 0 ? AskBets : null);

    /// <summary>Which stakes there are, and what the symbols bring.</summary>
    public Routine AskInfo(Action? told = null) => this.Ask(new OutgoingRequest(Command + ".GET_INFO"), answer =>
    {
        List<int> bets = answer.ReadList(static bet => bet.ReadInt());
        Prizes = answer.Left > 0 ? answer.ReadList(SlotPrize.Read) : []; // some servers tell of stakes alone
        UntilDisabled.Run(OfferBetweenSpins(bets));
        ShowMissing();
        told?.Invoke();
    }, ShowMissing);

    // What a spin brings belongs to its own stake.
    private IEnumerator<Wait> OfferBetweenSpins(IReadOnlyList<int> bets)
    {
        while (Turns.Busy)
        {
            yield return Wait.NextFrame;
        }

        Offer(bets);
    }

    /// <summary>The server has said for what one can play.</summary>
    protected virtual void Offer(IReadOnlyList<int> bets) => Stake.Bets = bets;

    /// <summary>Plays for nothing from now on.</summary>
    public virtual void Try() => Try(Stake.Bets[^1]);

    /// <summary>The same at this bet. His lines stay his, also for later; without any he could not choose one now.</summary>
    protected void Try(int bet)
    {
        Stake.Trial = true; // first: the bet is never played for Gold
        Stake.Bet = bet;
        if (Stake.Lines.Count == 0)
        {
            ChooseAllLines();
        }
    }

    protected void ChooseAllLines() => Stake.Choose(Enumerable.Range(0, PayLines.Count));

    /// <summary>A bonus has been won and not yet been played, or may still be: who went now would lose it.</summary>
    protected virtual bool IsHeld => bringsBonus || Turns.Busy && !Reels.AtRest;

    /// <summary>The player wants to go.</summary>
    internal void Back() => GoWhenOver(Leave, "Bạn sẽ thoát khi lượt quay này kết thúc.");

    /// <summary>Back leads there.</summary>
    protected virtual void Leave() => Close();

    /// <summary>He wants more Gold, on a screen that comes over this one.</summary>
    internal void Recharge() => GoWhenOver(() => Host.Get<Doors>().Open(Door.Recharge), "Trang nạp sẽ mở khi lượt quay này kết thúc.");

    // Nobody has to stop the automatic play first: it ends with the running spin.
    private void GoWhenOver(Action go, string told)
    {
        leaving?.Stop();
        Turns.Automatic = false;
        if (!IsHeld && IsGreatWinRead)
        {
            go();
            return;
        }

        Say(told);
        leaving = UntilDisabled.Run(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return Wait.Until(() => !Turns.Busy && IsGreatWinRead);
            go();
        }
    }
}
