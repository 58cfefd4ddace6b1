using Korval.CardTable;
using Korval.MiniGames;
using SkiaSharp;

namespace Korval.Games.CaoThap;

/// <summary>
/// The window of Cao Thấp. Every card and every prize comes from the server; after an answer that has failed it is asked
/// how the round stands, so that no guess can begin a round that nobody wanted.
/// </summary>
internal sealed partial class CaoThapControl : MiniGame
{
    /// <summary>What a press sends: a guess, or the wish for a new round.</summary>
    public const int Higher = 0, Lower = 1, NewRound = 2;

    /// <summary>Only the question for this one is sure to be told of a running round as well.</summary>
    private const int FirstBet = 1_000;
    private const double AsksAgain = 3, BeginsWithin = 10;
    private static readonly SKColor little = Palette.Red1;

    // Its parts, filled in by the look: arrows and what they pay by guesses.
    internal readonly Button[] arrows = new Button[2];
    internal readonly Label[] pays = new Label[2];
    internal BetTabs bets = null!;
    internal PotLabel pot = null!;
    internal CountUp prize = null!;
    internal CardView card = null!;
    internal CardRow row = null!, aces = null!;
    internal WonShow won = null!;
    internal Button start = null!, collect = null!;
    internal Label time = null!, number = null!, levels = null!;

    private readonly List<Dealt> dealt = [];
    private Routine? turn, countdown, celebration, untold;

    /// <summary>A round of the player's runs, at this bet.</summary>
    private bool roundActive;
    private int bet;

    /// <summary>An answer is awaited, or is being shown. Until then his Gold does not tell it.</summary>
    private bool busy
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                untold?.Stop();
                untold = value ? this.HoldGold() : null;
            }
        }
    }

    private bool mayGuess, mayCollect;
    private int automaticGuesses;

    /// <summary>The number of the round that has ended last.</summary>
    private long? ended;

    /// <summary>The jackpot of this bet has been asked for.</summary>
    private int asked;

    public override string Key => CaoThapGame.Info.Key;
    public override string StaysFor => roundActive ? "Không thể đóng khi chưa kết thúc phiên" : "";

    public static string Money(long gold) => gold <= 0 ? "0" : AppUtil.FormatGrouped(gold, plainBelowTen: false);

    protected override void OnCreated()
    {
        bets.Refused = () => Say("Không thể đổi mức cược khi phiên chưa kết thúc");
        bets.Ask = () =>
        {
            if (!busy)
            {
                GetInfo();
            }
        };
        CardDeck.Playing.Prepare(Host, 160, 52);
        this.AskWhenAwake(() =>
        {
            if (IsOn && roundActive && !busy)
            {
                GetInfo();
            }
        });
    }

    // ---- how things stand

    protected override void Join()
    {
        this.ListenWhileOn("CAOTHAP.END_GAME", OnEndGamePush);
        ResetRound();
        prize.Blank(); // a round of his may be running
        pays[Higher].Text = pays[Lower].Text = time.Text = "";
        asked = FirstBet;
        bets.Choose();
        GetInfo();
    }

    private void GetInfo() => GetInfo(quiet: false);

    /// <param name="quiet">He has been told already that it is refused.</param>
    private void GetInfo(bool quiet)
    {
        (busy, bets.IsAsking) = (true, !quiet);
        ShowControls();
        this.Ask(new OutgoingRequest("CAOTHAP.GET_INFO").WriteInt(FirstBet), answer => OnInfo(CaoThapInfo.Read(answer)), () =>
        {
            // As it was seen last; the next press will find out.
            roundActive = mayGuess = mayCollect = dealt.Count > 0;
            bets.IsAsking = false;
            Free();
            UntilDisabled.After(AsksAgain, () =>
            {
                if (bets.Bet == 0 && !busy)
                {
                    GetInfo(quiet: true); // without stakes there is nothing to press
                }
            });
        }, quiet: quiet);
    }

    private void OnInfo(CaoThapInfo info)
    {
        bets.IsAsking = false;
        ShowBets(info, FirstBet);
        if (info.Round is { } round)
        {
            Resume(round);
        }
        else
        {
            ResetRound();
        }

        Free();
    }

    private void ShowBets(CaoThapInfo info, int of)
    {
        Host.Get<Jackpots>().Tell(Key, of, info.Pot);
        bets.Show(info.Bets);
        levels.Text = info.Bets.Count == 0 ? "" : $"Mức cược: {string.Join(", ", info.Bets.Select(static level => AppUtil.FormatExactMoney(level)))}.";
    }

    private void Resume(RunningRound round)
    {
        (roundActive, mayGuess, mayCollect, bet) = (true, true, true, round.Bet);
        bets.Choose(bet);
        if (dealt.Count == 0 || dealt[^1].Card != round.Card)
        {
            Lay(round.Card, null);
        }

        Show(round.Prizes);
        prize.Show(round.Prizes.Now, atOnce: true);
        ShowTime("0:00", isLittle: false); // where none is left
        StartCountdown(round.Seconds);
    }

    /// <summary>The player has chosen another bet, or the server offers others.</summary>
    public void ChangeBet(int level)
    {
        pot.Bet = level;
        if (level > 0 && level != asked)
        {
            asked = level;
            this.Ask(new OutgoingRequest("CAOTHAP.GET_INFO").WriteInt(level), answer => ShowBets(CaoThapInfo.ReadBets(answer), level));
        }
    }

    // ---- what the player does

    public void Spin(int choice)
    {
        if (busy)
        {
            return;
        }

        if (choice == NewRound)
        {
            celebration?.Stop();
            ResetRound();
            (roundActive, bet) = (true, bets.Bet);
        }

        busy = true;
        ShowControls();
        this.Ask(
            new OutgoingRequest("CAOTHAP.START").WriteInt(bet).WriteByte(choice),
            answer => OnStart(Turn.Read(answer), choice),
            GetInfo,
            choice == NewRound ? null : arrows[choice],
            wanted: () => choice != NewRound || GameWindow.IsSeen(this),
            within: choice == NewRound ? BeginsWithin : double.PositiveInfinity);
    }

    public void Collect()
    {
        if (mayCollect)
        {
            EndGame();
        }
        else
        {
            Say("Đoán đúng ít nhất một lần mới được nhận thưởng", Toast.Hint);
        }
    }

    private void EndGame()
    {
        if (!busy)
        {
            busy = true;
            ShowControls();
            this.Ask(new("CAOTHAP.END_GAME"), answer => OnEndGame(Outcome.Read(answer)), GetInfo, collect);
        }
    }

    // ---- the time for a guess

    private void StartCountdown(int seconds)
    {
        countdown?.Stop();
        countdown = seconds > 0 ? UntilDisabled.Run(TurnCountdown(seconds)) : null;
    }

    /// <summary>When it is over, the first time a guess is made for the player; the next time he gets his prize.</summary>
    private IEnumerator<Wait> TurnCountdown(int seconds)
    {
        const int SeenAgain = 10; // at least, for whoever comes back
        const double LastMoment = 0.5; // a press on its way when the clock runs out still counts
        bool wasAway = false;
        for (int left = seconds; left > 0;)
        {
            ShowTime($"{left / 60:00}:{left % 60:00}", left <= seconds / 4);
            yield return 1;
            if (--left == 0)
            {
                ShowTime("00:00", isLittle: true);
                yield return LastMoment;
            }

            wasAway |= !GameWindow.IsSeen(this);
            if (left == 0)
            {
                yield return Wait.Until(() => GameWindow.IsSeen(this));
            }

            if (wasAway && GameWindow.IsSeen(this))
            {
                (wasAway, left) = (false, Math.Max(left, SeenAgain));
            }
        }

        if (busy)
        {
            yield break;
        }

        if (mayGuess && automaticGuesses++ == 0)
        {
            int[] open = [.. new[] { Higher, Lower }.Where(guess => arrows[guess].Usable)];
            Spin(open[Host.Random.Next(open.Length)]);
        }
        else
        {
            EndGame();
        }
    }

    private void ShowTime(string text, bool isLittle) => (time.Text, time.Colour) = (text, isLittle ? little : SKColors.White);

    // ---- the controls

    private void Free()
    {
        busy = false;
        ShowControls();
    }

    private void ShowControls()
    {
        start.Node.Active = !roundActive || dealt.Count == 0;
        collect.Node.Active = !start.Node.Active;
        (start.Waiting, start.Usable) = (busy, bets.Bet > 0);
        (collect.Usable, collect.LooksOff) = (!busy, !mayCollect || prize.Amount == bet); // it still answers then: nothing but the stake lies there
        bets.Locked = roundActive;
        foreach (Button arrow in arrows)
        {
            arrow.Usable = roundActive && !busy && mayGuess && arrow != hopeless;
        }
    }

    /// <summary>The guess that no card can make right, as a higher one than an ace.</summary>
    private Button? hopeless;

    private void Show(Prizes prizes)
    {
        (pays[Higher].Text, pays[Lower].Text) = (Money(prizes.Higher), Money(prizes.Lower));
        hopeless = prizes switch { { Higher: <= 0, Lower: > 0 } => arrows[Higher], { Higher: > 0, Lower: <= 0 } => arrows[Lower], _ => null };
    }

    /// <summary>Nothing is left of a round.</summary>
    private void ResetRound()
    {
        turn?.Stop();
        countdown?.Stop();
        (roundActive, busy, mayGuess, mayCollect, automaticGuesses) = (false, false, false, false, 0);
        dealt.Clear();
        row.Clear();
        aces.Clear();
        card.Code = Cards.Hidden;
        card.ShadeTo(0, 0);
        prize.Show(0, atOnce: true);
        pays[Higher].Text = pays[Lower].Text = "0";
        ShowTime("0:00", isLittle: false);
        ShowControls();
    }
}
