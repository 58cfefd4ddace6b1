using System.Numerics;
using Korval.MiniGames;

namespace Korval.Games.Eggs;

/// <summary>The window of the egg game, in which the player breaks one of five eggs.</summary>
internal sealed class EggBreakControl : MiniGame
{
    private const double HammerStrikeIntervalSeconds = 0.26, OpenEggDelaySeconds = 1, OtherEggsDelaySeconds = 0.2;
    private const double NewEggsDelaySeconds = 3.5, MinSecondsBeforeSkip = 1.9;
    private const int DefaultBetIndex = 1;
    private readonly string[] eggColours = ["blue", "gold", "red", "green", "violet"];

    public readonly TurnRunner<EggBreakResult> turns;
    public readonly Egg[] eggs = new Egg[EggBreakResult.EggCount];
    public Hammer hammer = null!;
    public BetTabs betTabs = null!;
    public WinBanner banner = null!;

    private Button historyButton = null!;
    private int betOptionCount, selectedEgg, bet;
    private double replyTime;
    private bool skipsWaitForNewEggs;

    public EggBreakControl() => turns = new()
    {
        CreateRequest = () =>
        {
            if (betOptionCount == 0)
            {
                return null;
            }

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

    protected override void JoinGame()
    {
        Host.Random.Shuffle(eggColours);
        ResetEggs(immediately: true);
        SelectDefaultBet();
        UpdateEggButtons();
        betTabs.LoadBets(this, new("EGGY.GET_INFO"), OnInfoReply);
    }

    private void OnInfoReply(IncomingMessage reply)
    {
        List<(string Label, int Bet)> betLevels = reply.ReadList(static level => (level.ReadString(), level.ReadInt()));
        int jackpot = reply.ReadInt();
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
    private void UpdateEggButtons() => Array.ForEach(eggs, egg => egg.button.Usable = betOptionCount > 0);

    private void SelectDefaultBet() => betTabs.Node.Get<Tabs>().SelectedIndex = Math.Min(DefaultBetIndex, Math.Max(0, betOptionCount - 1));

    // ---- pointer

    protected override void OnStart() => historyButton = Node.Get<Button>("window/history button");

    protected override void OnUpdate(double seconds)
    {
        historyButton.Usable = !turns.IsBusy; // the history would cover the opened eggs
        foreach (Egg egg in eggs)
        {
            egg.button.LooksDisabled = turns.IsBusy; // a press that begins during this turn must not start the next turn
        }

        if (!turns.IsBusy)
        {
            int hoveredEgg = Array.FindIndex(eggs, static egg => egg.button is { IsHovered: true, Usable: true });
            for (int i = 0; i < eggs.Length; i++)
            {
                eggs[i].SetHover(i == hoveredEgg);
            }

            hammer.Node.Active = hoveredEgg >= 0;
            if (hoveredEgg >= 0)
            {
                hammer.ShowAboveEgg(GetEggCentre(hoveredEgg));
            }
        }
    }

    private Vector2 GetEggCentre(int egg) => eggs[egg].Node.Box.Centre with { Y = 330 };

    // ---- a turn

    /// <summary>Called when the player clicks an egg. Breaks it or, if opened eggs are shown, replaces all eggs with new ones.</summary>
    public void Spin(int egg)
    {
        if (turns.IsBusy)
        {
            if (Host.Now >= replyTime + MinSecondsBeforeSkip) // the player has seen all prizes
            {
                skipsWaitForNewEggs = true;
                Host.Input.BlockPresses(eggs[egg].button.Node, seconds: 0.5); // the second half of a double click must not break a new egg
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
        replyTime = double.PositiveInfinity;
        hammer.ShowAboveEgg(GetEggCentre(selectedEgg));
        UntilDisabled.Run(StrikeEgg(0));
    }

    private IEnumerator<Wait> StrikeEgg(int crackStage)
    {
        yield return UntilDisabled.Run(hammer.Strike());
        eggs[selectedEgg].ShowHammerHit(crackStage);
    }

    private IEnumerator<Wait> BreakTheEgg(EggBreakResult result)
    {
        replyTime = Host.Now;
        Prize[] prizes = result.ChooseEggPrizes(selectedEgg, Host.Random);
        for (int stage = 1; stage <= 2; stage++)
        {
            yield return HammerStrikeIntervalSeconds;
            yield return UntilDisabled.Run(StrikeEgg(stage));
        }

        yield return replyTime + OpenEggDelaySeconds - Host.Now;
        hammer.Node.Active = false;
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

        double shownSeconds = replyTime + NewEggsDelaySeconds - Host.Now;
        // The prize is shown nowhere else, so the opened eggs stay until the player has seen them.
        yield return this.WaitForVisibleTime(visibleSeconds => visibleSeconds >= shownSeconds || skipsWaitForNewEggs);
        Array.ForEach(eggs, static egg => egg.FadeOut());
        yield return Egg.FadeOutSeconds;
    }

    private void PlayPrizeSound(Prize prize)
    {
        PlaySound("open_bowl");
        if (!prize.IsJackpot)
        {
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
            eggs[i].Reset(eggColours[i], immediately ? 0 : 0.01 + i * IntervalSeconds);
        }
    }
}
