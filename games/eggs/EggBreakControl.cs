/*
 * Runs the egg game's window, from loading the bets to showing a turn's prizes. MakeNode builds
 * the node tree and stores its parts in the control's fields; JoinGame then shows whole eggs and
 * asks the server for the bets, and the eggs stay unusable until these arrive. A click goes to
 * Spin, which starts a turn through the turn runner or, late in a running turn, cuts the display
 * short. The runner's callbacks share selectedEgg, bet, openingTime and skipsWaitForNewEggs, which
 * describe one turn at a time.
 */
using Korval.MiniGames;
using static Korval.Engine.Box;

namespace Korval.Games.Eggs;

/// <summary>The window of the egg game, in which the player breaks one of five eggs.</summary>
internal sealed class EggBreakControl : MiniGame
{
    /// <summary>
    /// The three times have different starting points: the interval precedes each of the last two
    /// strikes, OpenEggDelaySeconds counts from the start of BreakTheEgg, and OtherEggsDelaySeconds
    /// from the opening of the selected egg.
    /// </summary>
    private const double HammerStrikeIntervalSeconds = 0.26, OpenEggDelaySeconds = 1, OtherEggsDelaySeconds = 0.2;
    /// <summary>
    /// Both count from openingTime. The other eggs start at 0.2 s, crack for 0.2 s, burst for 0.1 s
    /// and pop in their prizes for 0.22 s, so they are done at about 0.72 s, before a click can
    /// skip at 0.9 s.
    /// </summary>
    private const double NewEggsDelaySeconds = 2.5, MinSecondsBeforeSkip = 0.9;
    private const int DefaultBetIndex = 1;

    private readonly TurnRunner<EggBreakResult> turns;
    /// <summary>
    /// Shuffled in place; entry i is the colour of egg i, so there must be at least EggCount
    /// entries. Each one is also part of the egg's picture names, such as "egg/egg-blue-bottom".
    /// </summary>
    private readonly string[] eggColours = ["blue", "gold", "red", "green", "violet"];
    private readonly Egg[] eggs = new Egg[EggBreakResult.EggCount];

    // Parts of the window, assigned in MakeNode and OnStart.
    private Hammer hammer = null!;
    private BetTabs betTabs = null!;
    private WinBanner banner = null!;
    private Button historyButton = null!;

    /// <summary>
    /// Zero until a reply with bets has arrived, which also marks the next reply as the first.
    /// </summary>
    private int betOptionCount;

    // The current turn. The opening time is null until the selected egg has opened.
    private int selectedEgg, bet;
    private double? openingTime;
    /// <summary>
    /// Set by Spin and polled by the wait at the end of BreakTheEgg. BeginTurn clears it, or a skip
    /// would carry over into the next turn.
    /// </summary>
    private bool skipsWaitForNewEggs;

    private EggBreakControl() => turns = new()
    {
        CreateRequest = () =>
        {
            // Without loaded bets there is no stake to send, so no request is made.
            if (betOptionCount == 0)
            {
                return null;
            }

            // Kept for the whole turn, so that prize sounds and coin heaps are measured against
            // the stake that was sent.
            bet = betTabs.Bet;
            return new OutgoingRequest("EGGY.START").WriteInt(bet);
        },
        ReadResult = EggBreakResult.Read,
        BeginTurn = BeginTurn,
        Show = BreakTheEgg,
        EndTurn = EndTurn,
    };

    public override string Key => EggGame.Info.ServerKey;
    public override string CannotLeaveReason => turns.IsBusy ? "Vui lòng chờ trứng mở hết." : "";

    public static Node MakeNode()
    {
        // The eggs must fit the width: five columns of 244 from x = 40 end at 1260.
        const float Width = 1300, Height = 680;
        EggBreakControl game = new();
        return GameWindow.MakeNode(game, new()
        {
            Title = "Đập trứng",
            Box = OnCanvas(203, 140, Width, Height),
            Picture = "egg/window",
            Panels = [MakeGuide(), GamePanels.History(EggGame.Info.ServerKey)],
            Content =
            [
                Ui.Picture("pot plate", InParent(370, 44, 560, 130), "egg/jackpot-plate"),
                JackpotLabel.MakeNode(InParent(400, 68, 500, 70), EggGame.Info.ServerKey, 42, out _, hideBackground: true),
                .. Enumerable.Range(0, EggBreakResult.EggCount)
                    .Select(egg => Egg.MakeNode(egg, () => game.Spin(egg)).AssignTo(out game.eggs[egg])),
                Hammer.MakeNode().AssignTo(out game.hammer),
                Ui.Balance("balance", InParent(34, 586, 290, 56)).ShowOwnBalance(),
                BetTabs.MakeNode(InParent(348, 586, 918, 56), 7, static _ => { }, out game.betTabs),
                WinBanner.MakeNode(Width, Height, out game.banner, centreY: 330),
            ],
        }).With(game.turns);
    }

    /// <summary>
    /// The text speaks of five eggs and four others, so it has to change along with EggCount.
    /// </summary>
    private static GamePanel MakeGuide() => GamePanels.Guide(
        "# Cách chơi",
        "Chọn mức cược, rồi đập một trong năm quả trứng. Trứng vỡ ra, phần thưởng bên trong là của bạn.",
        "# Phần thưởng",
        "Phần thưởng trong trứng từ một phần mức cược đến gấp trăm lần. Bốn quả còn lại cũng mở ra để bạn xem mình đã bỏ lỡ điều gì.",
        "# Hũ",
        "Quả trứng có dấu HŨ mang về toàn bộ hũ. Cược càng cao, càng dễ gặp.");

    protected override void JoinGame()
    {
        // Needed here because ResetEggs doesn't shuffle when the eggs appear immediately.
        Host.Random.Shuffle(eggColours);
        ResetEggs(immediately: true);
        SelectDefaultBet();
        UpdateEggButtons();
        betTabs.LoadBets(this, new("EGGY.GET_INFO"), OnInfoReply);
    }

    private void OnInfoReply(IncomingMessage reply)
    {
        // The reads must follow the order of the message: the list of labels and bets, then the
        // jackpot.
        List<(string Label, int Bet)> betLevels = reply.ReadList(static level => (level.ReadString(), level.ReadInt()));
        int jackpot = reply.ReadInt();
        // Must be read before the count is overwritten. After an empty list the count is still 0,
        // so the next reply counts as first again.
        bool isFirstReply = betOptionCount == 0;
        betOptionCount = betLevels.Count;
        UpdateEggButtons();
        betTabs.Show([.. betLevels.Select(static level => level.Bet)], [.. betLevels.Select(static level => level.Label)]);
        if (isFirstReply)
        {
            SelectDefaultBet(); // not after later replies, because the player may have selected another bet by then
        }

        Host.Get<Jackpots>().Update(Key, 0, jackpot);
    }

    // No egg can be broken until the server has sent the bets.
    private void UpdateEggButtons() => Array.ForEach(eggs, egg => egg.Button.Usable = betOptionCount > 0);

    /// <summary>
    /// Clamps the index to the loaded bets: 0 or 1 bets give index 0, 2 or more give index 1.
    /// </summary>
    private void SelectDefaultBet() => betTabs.Node.Get<Tabs>().SelectedIndex = Math.Min(DefaultBetIndex, Math.Max(0, betOptionCount - 1));

    // ---- pointer

    protected override void OnStart() => historyButton = Node.Get<Button>("window/history button");

    protected override void OnUpdate(double seconds)
    {
        historyButton.Usable = !turns.IsBusy; // the history would cover the opened eggs
        Array.ForEach(eggs, egg => egg.Button.LooksDisabled = turns.IsBusy); // a press during this turn must not break the next egg
        // During a turn BeginTurn and BreakTheEgg control the hammer and the glow, so the pointer
        // must not move them.
        if (!turns.IsBusy)
        {
            Egg? hoveredEgg = Array.Find(eggs, static egg => egg.Button is { IsHovered: true, Usable: true });
            // With no egg hovered, hoveredEgg is null and matches none, which turns all glows off.
            Array.ForEach(eggs, egg => egg.SetHover(egg == hoveredEgg));
            hammer.Node.Active = hoveredEgg != null;
            if (hoveredEgg != null)
            {
                hammer.ShowAboveEgg(hoveredEgg.Centre);
            }
        }
    }

    // ---- a turn

    /// <summary>Called when the player clicks an egg. Breaks it or, if opened eggs are shown, replaces all eggs with new ones.</summary>
    private void Spin(int egg)
    {
        if (turns.IsBusy)
        {
            // While openingTime is null the comparison is false, so clicks before the egg opens do
            // nothing.
            if (Host.Now >= openingTime + MinSecondsBeforeSkip) // the player has seen all prizes
            {
                skipsWaitForNewEggs = true;
                Host.Input.BlockPresses(eggs[egg].Button.Node, seconds: 0.5); // the second half of a double click must not break a new egg
            }
        }
        else
        {
            selectedEgg = egg;
            turns.Start();
        }
    }

    private void BeginTurn()
    {
        betTabs.IsLocked = true;
        skipsWaitForNewEggs = false;
        openingTime = null;
        hammer.ShowAboveEgg(eggs[selectedEgg].Centre);
        // Not awaited: the first blow, which leaves no crack, plays on its own. Stages 1 and 2
        // follow in BreakTheEgg.
        UntilDisabled.Run(StrikeEgg(0));
    }

    private IEnumerator<Wait> StrikeEgg(int crackStage)
    {
        // Waits for the hammer's movement to end, so that the egg trembles on impact.
        yield return UntilDisabled.Run(hammer.Strike());
        eggs[selectedEgg].ShowHammerHit(crackStage);
    }

    private IEnumerator<Wait> BreakTheEgg(EggBreakResult result)
    {
        double startTime = Host.Now;
        Prize[] prizes = result.ChooseEggPrizes(selectedEgg, Host.Random);
        for (int stage = 1; stage <= 2; stage++)
        {
            yield return HammerStrikeIntervalSeconds;
            yield return UntilDisabled.Run(StrikeEgg(stage));
        }

        // Takes the time already spent on strikes off the delay: after 0.8 s, only 0.2 s remain.
        yield return startTime + OpenEggDelaySeconds - Host.Now;
        openingTime = Host.Now;
        hammer.Node.Active = false;
        // OnUpdate leaves the glow alone during a turn, so it has to be turned off here.
        eggs[selectedEgg].SetHover(false);
        PlayPrizeSound(result.WonPrize);
        UntilDisabled.Run(eggs[selectedEgg].Open(result.WonPrize, bet, isSelectedEgg: true));
        yield return OtherEggsDelaySeconds;
        for (int i = 0; i < eggs.Length; i++)
        {
            if (i != selectedEgg)
            {
                UntilDisabled.Run(eggs[i].Open(prizes[i], bet, isSelectedEgg: false));
            }
        }

        turns.MarkResultShown();
        if (result.WonPrize.IsJackpot)
        {
            yield return 1;
            yield return UntilDisabled.Run(banner.Show(isJackpot: true, result.WonPrize.Gold));
        }

        // Measured after the jackpot banner, whose time therefore counts. Without a jackpot about
        // 2.3 s remain; if the banner ends later than 2.5 s after the opening, the value is
        // negative and the wait is already fulfilled.
        double shownSeconds = openingTime.Value + NewEggsDelaySeconds - Host.Now;
        // The prize is shown nowhere else, so the opened eggs stay until the player has seen them.
        yield return this.WaitForVisibleTime(visibleSeconds => visibleSeconds >= shownSeconds || skipsWaitForNewEggs);
        Array.ForEach(eggs, static egg => egg.FadeOut());
        // Lets the fade finish, because ShowWhole stops running tweens and makes the parts opaque
        // again.
        yield return Egg.FadeOutSeconds;
    }

    private void PlayPrizeSound(Prize prize)
    {
        PlaySound("open_bowl");
        if (!prize.IsJackpot)
        {
            // The first matching case wins, so the order matters. With a bet of 1,000, a prize of
            // 999 is a miss, 1,000 gives win_1, 2,000 win_2, 5,000 win_3 and 20,000 big_win_1. The
            // long factors keep the products from overflowing.
            PlaySound(prize.Gold switch
            {
                int gold when gold < bet => "sl7_miss",
                int gold when gold >= 20L * bet => "big_win_1",
                int gold when gold >= 5L * bet => "win_3",
                int gold when gold >= 2L * bet => "win_2",
                _ => "win_1",
            });
        }
    }

    private void EndTurn(EggBreakResult? result)
    {
        betTabs.IsLocked = false;
        if (IsActive)
        {
            // Without a result the eggs come back at once in their old colours; after a shown
            // turn, new ones rise.
            ResetEggs(immediately: result == null);
        }
    }

    /// <summary>Shows five whole eggs. Their colours are shuffled, unless the eggs appear immediately.</summary>
    private void ResetEggs(bool immediately)
    {
        const double IntervalSeconds = 0.04;
        if (!immediately)
        {
            Host.Random.Shuffle(eggColours);
        }

        for (int i = 0; i < eggs.Length; i++)
        {
            // Must come before Rise, whose starting offset and transparency it would otherwise
            // reset.
            eggs[i].ShowWhole(eggColours[i]);
            if (!immediately)
            {
                // The eggs rise from left to right, with delays from 0.01 s to 0.17 s.
                eggs[i].Rise(delay: 0.01 + i * IntervalSeconds);
            }
        }
    }
}
