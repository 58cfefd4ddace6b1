using System.Numerics;
using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.War;

/// <summary>The window of the one-line slot.</summary>
internal sealed class MiniGameOneLineSlot() : SmallSlot<WarResult>(WarResult.Read, askAfter: 0.6)
{
    private const double CountsUp = 0.9, Celebrates = 5;

    /// <summary>The line sets out from the mark at the left edge.</summary>
    private static readonly Vector2 mark = new(36, 206);

    private Routine? jackpot;

    public override string Key => WarGame.Info.Key;
    protected override string WaitsFor => "";

    protected override void OnStart()
    {
        reels.Show([Host.Random.Next(3), Host.Random.Next(4, 6), Host.Random.Next(6, 8)]); // no two alike
        reels.Stopped = _ => PlaySound("bet");
        bets.Pressed = () => IsReleased = false;
    }

    protected override void Join()
    {
        base.Join();
        result.Say("Cặp nào cũng thắng, trừ nỏ");
        bets.ChooseFirst();
        bets.AskUntilTold(this, new("GUMMY.GET_INFO"));
    }

    /// <summary>He plays on when he has chosen his bet again.</summary>
    protected override void Released()
    {
        base.Released();
        turns.Automatic = false;
    }

    // ---- a turn

    protected override OutgoingRequest? MakeRequest()
    {
        if (IsReleased)
        {
            Say("Chọn lại mức cược để chơi tiếp.");
            return null;
        }

        return bets.Bet == 0 ? null : new OutgoingRequest("GUMMY.START").WriteInt(bets.Bet).WriteString(Key);
    }

    protected override (long Gold, bool IsJackpot) WonIn(WarResult turn) => (turn.TotalMoney, turn.Jackpot);

    protected override void OnSpin()
    {
        jackpot?.Stop();
        base.OnSpin();
    }

    protected override double Pause(WarResult turn) => 1.5;

    protected override IEnumerator<Wait> Rest(WarResult turn)
    {
        yield return reels.Rest(Banners.ReadSymbols(turn.Item));
    }

    protected override IEnumerator<Wait> ShowWin(WarResult turn)
    {
        int[] won = Banners.ReadPlaces(turn.PositionWin);
        if (won.Length > 0)
        {
            reels.ShowLines([new([.. Enumerable.Range(0, won[^1] + 1)], WinLine.Colours[0]) { From = mark, Won = won }]);
        }
        else
        {
            reels.Light([]);
        }

        if (turn.TotalMoney > 0)
        {
            result.Show(turn.TotalMoney, bets.Bet);
        }
        else
        {
            PlaySound("sl7_miss");
        }

        if (turn.Jackpot)
        {
            jackpot = UntilDisabled.Run(banner.Show(WinBanner.Jackpot, turn.TotalMoney, CountsUp, stays: double.PositiveInfinity));
            yield return Celebrates;
        }
        else if (turn.BigWin)
        {
            yield return UntilDisabled.Run(banner.Show(WinBanner.BigWin, turn.TotalMoney, CountsUp, Celebrates));
        }
    }
}
