using System.Numerics;
using Korval.MiniGames;

namespace Korval.Games.Eggs;

/// <summary>The window in which eggs are broken.</summary>
internal sealed class EggBreakControl : MiniGame
{
    private const double StrokeIntervalSeconds = 0.26, SecondsToOpen = 1, SecondsToOtherEggs = 0.2, SecondsToNewEggs = 3.5, SecondsToSkip = 1.9;
    private const int DefaultStakeIndex = 1;
    private readonly string[] colours = ["blue", "gold", "red", "green", "violet"];

    public readonly TurnRunner<EggBreakResult> turns;
    public readonly Egg[] eggs = new Egg[EggBreakResult.Eggs];
    public Hammer hammer = null!;
    public BetTabs bets = null!;
    public WinBanner banner = null!;

    private Button history = null!;
    private int stakeCount, tappedEgg, stake;
    private double replyTime;
    private bool skipsWait;

    public EggBreakControl() => turns = new()
    {
        Request = () => stakeCount == 0 ? null : new OutgoingRequest("EGGY.START").WriteInt(stake = bets.Bet),
        Read = EggBreakResult.Read,
        BeginTurn = BeginTurn,
        Show = BreakTheEgg,
        EndTurn = EndTurn,
    };

    public override string Key => EggGame.Info.ServerKey;
    public override string CannotLeaveReason => turns.IsBusy ? "Vui lòng chờ trứng mở hết." : "";

    protected override void Join()
    {
        Host.Random.Shuffle(colours);
        ResetEggs(immediately: true);
        SelectDefaultStake();
        UpdateEggButtons();
        bets.LoadBets(this, new("EGGY.GET_INFO"), OnInfoReply);
    }

    private void OnInfoReply(IncomingMessage answer)
    {
        List<(string Label, int Stake)> offered = answer.ReadList(static level => (level.ReadString(), level.ReadInt()));
        int pot = answer.ReadInt();
        bool isFirst = stakeCount == 0;
        stakeCount = offered.Count;
        UpdateEggButtons();
        bets.Show([.. offered.Select(static level => level.Stake)], [.. offered.Select(static level => level.Label)]);
        if (isFirst)
        {
            SelectDefaultStake(); // later he can have chosen another while the answer was on its way
        }

        Host.Get<Jackpots>().Update(Key, 0, pot);
    }

    // Without any there is nothing to break an egg for.
    private void UpdateEggButtons() => Array.ForEach(eggs, egg => egg.button.Usable = stakeCount > 0);

    private void SelectDefaultStake() => bets.Node.Get<Tabs>().SelectedIndex = Math.Min(DefaultStakeIndex, Math.Max(0, stakeCount - 1));

    // ---- pointing

    protected override void OnStart() => history = Node.Get<Button>("window/history button");

    protected override void OnUpdate(double seconds)
    {
        history.Usable = !turns.IsBusy; // it would hide the eggs that lie open
        foreach (Egg egg in eggs)
        {
            egg.button.LooksDisabled = turns.IsBusy; // a press that begins now is not meant for the next one
        }

        if (!turns.IsBusy)
        {
            int pointed = Array.FindIndex(eggs, static egg => egg.button is { IsHovered: true, Usable: true });
            for (int i = 0; i < eggs.Length; i++)
            {
                eggs[i].SetHover(i == pointed);
            }

            hammer.Node.Active = pointed >= 0;
            if (pointed >= 0)
            {
                hammer.ShowAboveEgg(GetEggCentre(pointed));
            }
        }
    }

    private Vector2 GetEggCentre(int egg) => eggs[egg].Node.Box.Centre with { Y = 330 };

    // ---- a stroke

    /// <summary>Breaks an egg; while they lie open, brings the next ones.</summary>
    public void Spin(int egg)
    {
        if (turns.IsBusy)
        {
            if (Host.Now >= replyTime + SecondsToSkip) // he has seen them all
            {
                skipsWait = true;
                Host.Input.BlockPresses(eggs[egg].button.Node, seconds: 0.5); // the second half of a double press breaks no new one
            }
        }
        else
        {
            tappedEgg = egg;
            turns.Start();
        }
    }

    private void BeginTurn()
    {
        (bets.IsLocked, skipsWait, replyTime) = (true, false, double.PositiveInfinity);
        hammer.ShowAboveEgg(GetEggCentre(tappedEgg));
        UntilDisabled.Run(StrikeEgg(0));
    }

    private IEnumerator<Wait> StrikeEgg(int crackStage)
    {
        yield return UntilDisabled.Run(hammer.Strike());
        eggs[tappedEgg].Hit(crackStage);
    }

    private IEnumerator<Wait> BreakTheEgg(EggBreakResult result)
    {
        replyTime = Host.Now;
        Prize[] holds = result.FillEggs(tappedEgg, Host.Random);
        for (int stage = 1; stage <= 2; stage++)
        {
            yield return StrokeIntervalSeconds;
            yield return UntilDisabled.Run(StrikeEgg(stage));
        }

        yield return replyTime + SecondsToOpen - Host.Now;
        hammer.Node.Active = false;
        eggs[tappedEgg].SetHover(false);
        PlayPrizeSound(result.OwnPrize);
        UntilDisabled.Run(eggs[tappedEgg].Open(result.OwnPrize, stake, isOwn: true));
        yield return SecondsToOtherEggs;
        for (int i = 0; i < eggs.Length; i++)
        {
            if (i != tappedEgg)
            {
                UntilDisabled.Run(eggs[i].Open(holds[i], stake, isOwn: false));
            }
        }

        turns.MarkResultShown();
        if (result.OwnPrize.IsJackpot)
        {
            yield return 1;
            yield return UntilDisabled.Run(banner.Show(WinBanner.JackpotTitle, result.OwnPrize.Gold));
        }

        double stay = replyTime + SecondsToNewEggs - Host.Now;
        yield return this.WaitVisibleUntil(seen => seen >= stay || skipsWait); // nobody else tells what he has won
        Array.ForEach(eggs, static egg => egg.FadeOut());
        yield return Egg.FadeOutSeconds;
    }

    private void PlayPrizeSound(Prize prize)
    {
        PlaySound("open_bowl");
        if (!prize.IsJackpot)
        {
            PlaySound(prize.Gold < stake ? "sl7_miss" : prize.Gold >= 20L * stake ? "big_win_1" : prize.Gold >= 5L * stake ? "win_3" : prize.Gold >= 2L * stake ? "win_2" : "win_1");
        }
    }

    private void EndTurn(EggBreakResult? result)
    {
        bets.IsLocked = false;
        if (IsActive)
        {
            ResetEggs(immediately: result == null);
        }
    }

    /// <summary>Five whole ones, in colours that have changed their places.</summary>
    private void ResetEggs(bool immediately)
    {
        const double Next = 0.04;
        if (!immediately)
        {
            Host.Random.Shuffle(colours);
        }

        for (int i = 0; i < eggs.Length; i++)
        {
            eggs[i].Reset(colours[i], immediately ? 0 : 0.01 + i * Next);
        }
    }
}
