using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.Fruits;

/// <summary>
/// The window of the fruit slot. Lines run across the three large reels; the two small reels at the sides are decoration.
/// </summary>
internal sealed class SlotZombie(FruitPictures pictures) : SmallSlot<FruitSpinResult>(reply => FruitSpinResult.Read(reply, pictures))
{
    private const int LastLargeReel = 2;
    private const double RequestDelaySeconds = 1, FastRequestDelaySeconds = 0.1, CountUpSeconds = 0.5;

    public LightningEffect lightningEffect = null!;
    public Toggle superSpeedSwitch = null!;

    private int nextLineColourIndex;

    public override string Key => FruitsGame.Info.ServerKey;
    protected override string CannotLeaveDuringSpinReason => "Vui lòng chờ trận đấu kết thúc.";

    protected override void OnStart()
    {
        // The symbols show every fruit, but no winning line.
        reels.Show([.. Enumerable.Range(0, 15).Select(static cell => cell % FruitSymbols.Names.Length)]);
        reels.ReelStopped = _ => PlaySound("bet");
    }

    protected override void JoinGame()
    {
        base.JoinGame();
        result.ShowText("Ba quả giống nhau trên một dòng là thắng");
        betTabs.SelectFirstBet();
        if (betTabs.Bet == 0)
        {
            betTabs.LoadBets(this, new("KEOHOLO.GET_INFO"));
        }
    }

    // ---- spin

    protected override OutgoingRequest? CreateRequest() => betTabs.Bet == 0
        ? null
        : new OutgoingRequest("KEOHOLO.START").WriteInt(betTabs.Bet).WriteString(Key);

    protected override (long Gold, bool IsJackpot) GetWin(FruitSpinResult spin) => (spin.WinAmount, spin.IsJackpot);

    protected override void OnSpinStarted()
    {
        turns.RequestDelaySeconds = superSpeedSwitch.Checked ? FastRequestDelaySeconds : RequestDelaySeconds;
        lightningEffect.Hide();
        base.OnSpinStarted();
    }

    protected override IEnumerator<Wait> StopReels(FruitSpinResult spin)
    {
        if (spin is { IsBigWin: true, IsJackpot: false })
        {
            WinBanner.PlayFanfare(this, isJackpot: false); // the fanfare begins before the banner appears
        }

        Wait allStopped = reels.Stop(spin.Fruits, superSpeedSwitch.Checked);
        yield return reels.WaitForReel(LastLargeReel);
        if (spin.WinningLines.Count > 0)
        {
            reels.ShowLines([.. spin.WinningLines.Select(line =>
            {
                WinLine winLine = new(line, WinLine.DefaultColours[nextLineColourIndex % WinLine.DefaultColours.Length]);
                nextLineColourIndex++;
                return winLine;
            })]);
            lightningEffect.Strike();
            PlaySound($"win_line_{Math.Min(spin.WinningLines.Count, 5)}");
        }

        yield return allStopped;
    }

    protected override IEnumerator<Wait> ShowWin(FruitSpinResult spin)
    {
        if (spin.WinAmount > 0)
        {
            bool hasBanner = spin.IsBigWin || spin.IsJackpot;
            double countUpSeconds = hasBanner || superSpeedSwitch.Checked ? 0 : CountUpSeconds;
            result.Show(spin.WinAmount, betTabs.Bet, from: spin.CountUpStartAmount, seconds: countUpSeconds);
        }
        else
        {
            PlaySound("sl7_miss");
        }

        if (spin.IsJackpot || spin.IsBigWin)
        {
            yield return UntilDisabled.Run(banner.Show(spin.IsJackpot, spin.WinAmount, CountUpSeconds, isFanfarePlayed: !spin.IsJackpot));
        }
    }

    protected override void SetControlsLocked(bool locked)
    {
        base.SetControlsLocked(locked);
        superSpeedSwitch.Usable = !locked;
    }
}
