using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.Fruits;

/// <summary>The window of the fruit slot: three large reels fight for a line, two small ones cheer at their sides.</summary>
internal sealed class SlotZombie(FruitPictures pictures) : SmallSlot<Battle>(answer => Battle.Read(answer, pictures))
{
    private const int LastLargeReel = 2;
    private const double AsksAfter = 1, AsksSoon = 0.1, CountsUp = 0.5;

    public Bolts bolts = null!;
    public Toggle superSpeed = null!;

    private int lineColour;

    public override string Key => FruitsGame.Info.Key;
    protected override string WaitsFor => "Vui lòng chờ trận đấu kết thúc.";

    protected override void OnStart()
    {
        reels.Show([.. Enumerable.Range(0, 15).Select(static cell => cell % Fruit.Names.Length)]); // all of them, and no line
        reels.Stopped = _ => PlaySound("bet");
    }

    protected override void Join()
    {
        base.Join();
        result.Say("Ba quả giống nhau trên một dòng là thắng");
        bets.ChooseFirst();
        if (bets.Bet == 0)
        {
            bets.AskUntilTold(this, new("KEOHOLO.GET_INFO"));
        }
    }

    // ---- a turn

    protected override OutgoingRequest? MakeRequest() => bets.Bet == 0 ? null : new OutgoingRequest("KEOHOLO.START").WriteInt(bets.Bet).WriteString(Key);

    protected override (long Gold, bool IsJackpot) WonIn(Battle battle) => (battle.Won, battle.Jackpot);

    protected override void OnSpin()
    {
        turns.AskAfter = superSpeed.Checked ? AsksSoon : AsksAfter;
        bolts.Fade();
        base.OnSpin();
    }

    protected override IEnumerator<Wait> Rest(Battle battle)
    {
        if (battle is { BigWin: true, Jackpot: false })
        {
            WinBanner.PlayFanfare(this, jackpot: false); // it is heard before it is seen
        }

        Wait allRest = reels.Rest(battle.Fruits, superSpeed.Checked);
        yield return reels.RestOf(LastLargeReel);
        if (battle.Lines.Count > 0)
        {
            reels.ShowLines([.. battle.Lines.Select(line => new WinLine(line, WinLine.Colours[lineColour++ % WinLine.Colours.Length]))]);
            bolts.Strike();
            PlaySound($"win_line_{Math.Min(battle.Lines.Count, 5)}");
        }

        yield return allRest;
    }

    protected override IEnumerator<Wait> ShowWin(Battle battle)
    {
        if (battle.Won > 0)
        {
            bool greater = battle.BigWin || battle.Jackpot;
            result.Show(battle.Won, bets.Bet, from: battle.From, seconds: greater || superSpeed.Checked ? 0 : CountsUp);
        }
        else
        {
            PlaySound("sl7_miss");
        }

        if (battle.Jackpot || battle.BigWin)
        {
            yield return UntilDisabled.Run(banner.Show(battle.Jackpot ? WinBanner.Jackpot : WinBanner.BigWin, battle.Won, CountsUp, heard: !battle.Jackpot));
        }
    }

    protected override void Lock(bool locked)
    {
        base.Lock(locked);
        superSpeed.Usable = !locked;
    }
}
