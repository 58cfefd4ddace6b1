using System.Numerics;
using Korval.MiniGames;

namespace Korval.Games.Eggs;

/// <summary>The window in which eggs are broken.</summary>
internal sealed class EggBreakControl : MiniGame
{
    private const double NextStroke = 0.26, Opens = 1, OthersOpen = 0.2, NewEggs = 3.5, MayHurry = 1.9;
    private const int SecondStake = 1;
    private readonly string[] colours = ["blue", "gold", "red", "green", "violet"];

    public readonly Turns<Broken> turns;
    public readonly Egg[] eggs = new Egg[Broken.Eggs];
    public Hammer hammer = null!;
    public BetTabs bets = null!;
    public WinBanner banner = null!;

    private Button history = null!;
    private int levels, tapped, stake;
    private double answered;
    private bool hurried;

    public EggBreakControl() => turns = new()
    {
        Request = () => levels == 0 ? null : new OutgoingRequest("EGGY.START").WriteInt(stake = bets.Bet),
        Read = Broken.Read,
        Begin = Begin,
        Show = BreakTheEgg,
        End = End,
    };

    public override string Key => EggGame.Info.Key;
    public override string StaysFor => turns.Busy ? "Vui lòng chờ trứng mở hết." : "";

    protected override void Join()
    {
        Host.Random.Shuffle(colours);
        ResetEggs(atOnce: true);
        ChooseSecondStake();
        AwaitStakes();
        bets.AskUntilTold(this, new("EGGY.GET_INFO"), OnInfoReply);
    }

    private void OnInfoReply(IncomingMessage answer)
    {
        List<(string Label, int Stake)> offered = answer.ReadList(static level => (level.ReadString(), level.ReadInt()));
        int pot = answer.ReadInt();
        bool isFirst = levels == 0;
        levels = offered.Count;
        AwaitStakes();
        bets.Show([.. offered.Select(static level => level.Stake)], [.. offered.Select(static level => level.Label)]);
        if (isFirst)
        {
            ChooseSecondStake(); // later he can have chosen another while the answer was on its way
        }

        Host.Get<Jackpots>().Tell(Key, 0, pot);
    }

    // Without any there is nothing to break an egg for.
    private void AwaitStakes() => Array.ForEach(eggs, egg => egg.button.Usable = levels > 0);

    private void ChooseSecondStake() => bets.Node.Get<Tabs>().Chosen = Math.Min(SecondStake, Math.Max(0, levels - 1));

    // ---- pointing

    protected override void OnStart() => history = Node.Get<Button>("window/history button");

    protected override void OnUpdate(double seconds)
    {
        history.Usable = !turns.Busy; // it would hide the eggs that lie open
        foreach (Egg egg in eggs)
        {
            egg.button.LooksOff = turns.Busy; // a press that begins now is not meant for the next one
        }

        if (!turns.Busy)
        {
            int pointed = Array.FindIndex(eggs, static egg => egg.button is { IsHovered: true, Usable: true });
            for (int i = 0; i < eggs.Length; i++)
            {
                eggs[i].Point(i == pointed);
            }

            hammer.Node.Active = pointed >= 0;
            if (pointed >= 0)
            {
                hammer.HangAt(MiddleOf(pointed));
            }
        }
    }

    private Vector2 MiddleOf(int egg) => eggs[egg].Node.Box.Middle with { Y = 330 };

    // ---- a stroke

    /// <summary>Breaks an egg; while they lie open, brings the next ones.</summary>
    public void Spin(int egg)
    {
        if (turns.Busy)
        {
            if (Host.Now >= answered + MayHurry) // he has seen them all
            {
                hurried = true;
                Host.Input.HoldOff(eggs[egg].button.Node, seconds: 0.5); // the second half of a double press breaks no new one
            }
        }
        else
        {
            tapped = egg;
            turns.Start();
        }
    }

    private void Begin()
    {
        (bets.Locked, hurried, answered) = (true, false, double.PositiveInfinity);
        hammer.HangAt(MiddleOf(tapped));
        UntilDisabled.Run(Strike(0));
    }

    private IEnumerator<Wait> Strike(int stage)
    {
        yield return UntilDisabled.Run(hammer.Strike());
        eggs[tapped].Hit(stage);
    }

    private IEnumerator<Wait> BreakTheEgg(Broken broken)
    {
        answered = Host.Now;
        Prize[] holds = broken.Fill(tapped, Host.Random);
        for (int stage = 1; stage <= 2; stage++)
        {
            yield return NextStroke;
            yield return UntilDisabled.Run(Strike(stage));
        }

        yield return answered + Opens - Host.Now;
        hammer.Node.Active = false;
        eggs[tapped].Point(false);
        Cheer(broken.Own);
        UntilDisabled.Run(eggs[tapped].Open(broken.Own, stake, own: true));
        yield return OthersOpen;
        for (int i = 0; i < eggs.Length; i++)
        {
            if (i != tapped)
            {
                UntilDisabled.Run(eggs[i].Open(holds[i], stake, own: false));
            }
        }

        turns.Told();
        if (broken.Own.IsJackpot)
        {
            yield return 1;
            yield return UntilDisabled.Run(banner.Show(WinBanner.Jackpot, broken.Own.Gold));
        }

        double stay = answered + NewEggs - Host.Now;
        yield return this.UntilSeen(seen => seen >= stay || hurried); // nobody else tells what he has won
        Array.ForEach(eggs, static egg => egg.Leave());
        yield return Egg.Leaves;
    }

    private void Cheer(Prize prize)
    {
        PlaySound("open_bowl");
        if (!prize.IsJackpot)
        {
            PlaySound(prize.Gold < stake ? "sl7_miss" : prize.Gold >= 20L * stake ? "big_win_1" : prize.Gold >= 5L * stake ? "win_3" : prize.Gold >= 2L * stake ? "win_2" : "win_1");
        }
    }

    private void End(Broken? broken)
    {
        bets.Locked = false;
        if (IsOn)
        {
            ResetEggs(atOnce: broken == null);
        }
    }

    /// <summary>Five whole ones, in colours that have changed their places.</summary>
    private void ResetEggs(bool atOnce)
    {
        const double Next = 0.04;
        if (!atOnce)
        {
            Host.Random.Shuffle(colours);
        }

        for (int i = 0; i < eggs.Length; i++)
        {
            eggs[i].Renew(colours[i], atOnce ? 0 : 0.01 + i * Next);
        }
    }
}
