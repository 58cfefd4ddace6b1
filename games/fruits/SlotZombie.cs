/*
 * Puts together the window of the fruit slot and supplies the steps of a spin that SmallSlot
 * leaves to it. CreateRequest asks for a spin with the chosen bet, OnSpinStarted clears the last
 * lightning and sets the pace, StopReels brings the reels to the result and marks winning lines,
 * and ShowWin presents the amount or the miss. The super speed switch is read in several of these
 * steps, so it is locked together with the other controls.
 */
using Korval.MiniGames;
using Korval.Reels;
using static Korval.Engine.Box;

namespace Korval.Games.Fruits;

/// <summary>
/// The window of the fruit slot Đại chiến hoa quả. Lines run across the three large reels; the two small reels at the sides are
/// decoration.
/// </summary>
internal sealed class SlotZombie(FruitPictures pictures) : SmallSlot<FruitSpinResult>(reply => FruitSpinResult.Read(reply, pictures))
{
    /// <summary>
    /// Index of the last reel that counts for lines. Reels 3 and 4 are the small ones, so the lines
    /// can be shown before those stop.
    /// </summary>
    private const int LastLargeReel = 2;
    private const float Width = 1000, Height = 740;
    private const double RequestDelaySeconds = 1, FastRequestDelaySeconds = 0.1, CountUpSeconds = 0.5;

    private LightningEffect lightningEffect = null!;
    private Toggle superSpeedSwitch = null!;

    /// <summary>
    /// Grows across spins and is reduced with a modulo when used, so the next winning line
    /// continues the colour sequence where the last one stopped.
    /// </summary>
    private int nextLineColourIndex;

    public override string Key => FruitsGame.Info.ServerKey;
    protected override string CannotLeaveDuringSpinReason => "Vui lòng chờ trận đấu kết thúc.";

    /// <summary>
    /// The game object is created before the window because its own methods make most of the
    /// content, and the out arguments fill its fields while the content list is built.
    /// </summary>
    public static Node MakeNode(FruitPictures pictures)
    {
        SlotZombie game = new(pictures);
        return GameWindow.MakeNode(game, new()
        {
            Title = "Đại chiến hoa quả",
            Box = OnCanvas(353, 114, Width, Height),
            Picture = "fruits/window",
            Panels =
            [
                FruitsLook.MakeGuide(),
                GamePanels.History(FruitsGame.Info.ServerKey),
                GamePanels.BestWins("KEOHOLO.GLORY_BOARD", static win => BestWin.Read(win + "|")), // the server leaves out the last field
            ],
            Content =
            [
                game.MakeJackpotLabel(InParent(310, 46, 380, 52), 31),
                LightningEffect.MakeNode(out game.lightningEffect),
                game.MakeReels(FruitsLook.Reels),
                game.MakeResultLabel(InParent(220, 570, 560, 50), 24),
                game.MakeBanner(Width, Height, centreY: 334),
                game.MakeBetTabs(InParent(34, 646, 300, 52), 5),
                Ui.Text("label", TextPosition.Centre(396, 653).InParent, "Siêu tốc", new(17, FontWeight.SemiBold, Palette.Rose)),
                Ui.Switch("super speed", InParent(354, 662, 84, 40)).AssignTo(out game.superSpeedSwitch),
                game.MakeAutoplayButton(InParent(458, 641, 200, 62)),
                game.MakeSpinButton(InParent(674, 641, 292, 62)),
            ],
        }).With(game.Turns);
    }

    /// <summary>
    /// The 15 cells are five reels of three. With eight fruits, cell 8 starts again at fruit 0, so
    /// the diagonal 0, 4, 8 shows fruits 0, 4 and 0.
    /// </summary>
    protected override void OnStart()
    {
        // The symbols show every fruit, but no winning line.
        Reels.Show([.. Enumerable.Range(0, 15).Select(static cell => cell % FruitSymbols.Names.Length)]);
        Reels.ReelStopped = _ => PlaySound("bet");
    }

    protected override void JoinGame()
    {
        base.JoinGame();
        Result.ShowText("Ba quả giống nhau trên một dòng là thắng");
        BetTabs.SelectFirstBet();
        // A bet of 0 means that there is none to select yet, so the bets are requested. Until one
        // is selected, CreateRequest returns null.
        if (BetTabs.Bet == 0)
        {
            BetTabs.LoadBets(this, new("KEOHOLO.GET_INFO"));
        }
    }

    // ---- spin

    protected override OutgoingRequest? CreateRequest() => BetTabs.Bet == 0
        ? null
        : new OutgoingRequest("KEOHOLO.START").WriteInt(BetTabs.Bet).WriteString(Key);

    protected override (long Gold, bool IsJackpot) GetWin(FruitSpinResult spin) => (spin.WinAmount, spin.IsJackpot);

    protected override void OnSpinStarted()
    {
        // Read afresh at the start of each spin, so a change of the switch takes effect with the
        // next one.
        Turns.RequestDelaySeconds = superSpeedSwitch.Checked ? FastRequestDelaySeconds : RequestDelaySeconds;
        lightningEffect.Hide();
        base.OnSpinStarted();
    }

    protected override IEnumerator<Wait> StopReels(FruitSpinResult spin)
    {
        if (spin is { IsBigWin: true, IsJackpot: false })
        {
            WinBanner.PlayFanfare(this, isJackpot: false); // the fanfare begins before the banner appears
        }

        // Starts stopping all five reels and keeps the wait for the last of them. The method first
        // waits only for the third large reel, so lines, lightning and sound come while the small
        // reels may still be turning.
        Wait allStopped = Reels.Stop(spin.Fruits, superSpeedSwitch.Checked);
        yield return Reels.WaitForReel(LastLargeReel);
        if (spin.WinningLines.Count > 0)
        {
            Reels.ShowLines([.. spin.WinningLines.Select(line =>
            {
                WinLine winLine = new(line, WinLine.DefaultColours[nextLineColourIndex % WinLine.DefaultColours.Length]);
                nextLineColourIndex++;
                return winLine;
            })]);
            lightningEffect.Strike();
            // The count comes from the server's list, so it is capped at the highest sound number
            // used here: seven lines would still play win_line_5.
            PlaySound($"win_line_{Math.Min(spin.WinningLines.Count, 5)}");
        }

        yield return allStopped;
    }

    protected override IEnumerator<Wait> ShowWin(FruitSpinResult spin)
    {
        if (spin.WinAmount > 0)
        {
            bool hasBanner = spin.IsBigWin || spin.IsJackpot;
            // With a banner the label shows the final amount at once, since the banner is given
            // the count-up time instead. Super speed also skips the counting.
            double countUpSeconds = hasBanner || superSpeedSwitch.Checked ? 0 : CountUpSeconds;
            Result.Show(spin.WinAmount, BetTabs.Bet, from: spin.CountUpStartAmount, seconds: countUpSeconds);
        }
        else
        {
            PlaySound("sl7_miss");
        }

        if (spin.IsJackpot || spin.IsBigWin)
        {
            // StopReels has already begun the fanfare for a big win that is not a jackpot. A
            // jackpot skips that step, even if it is also a big win, so the banner is told that no
            // fanfare has played.
            yield return UntilDisabled.Run(Banner.Show(spin.IsJackpot, spin.WinAmount, CountUpSeconds, isFanfarePlayed: !spin.IsJackpot));
        }
    }

    protected override void SetControlsLocked(bool locked)
    {
        base.SetControlsLocked(locked);
        // Keeps the switch fixed while the controls are locked, so that the steps of one spin
        // agree on the speed.
        superSpeedSwitch.Usable = !locked;
    }
}
