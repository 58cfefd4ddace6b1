/*
 * Connects the controls of the window to a Turns object, which drives each turn through the
 * methods passed to it in the constructor. MakeRequest decides whether a turn may start, Begin
 * locks the controls and sets the reels turning, ShowResult plays the answer, and End unlocks the
 * controls. The flag exitForced blocks new turns after Released until the player joins again or
 * clicks a bet.
 */
using System.Numerics;
using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.OneLine;

/// <summary>The window of the one-line slot.</summary>
internal sealed class MiniGameOneLineSlot : MiniGame
{
    private const double CountsUp = 0.9, Celebrates = 5;

    /// <summary>The line sets out from the mark at the left edge.</summary>
    private static readonly Vector2 mark = new(36, 206);

    public readonly Turns<OneLineResult> turns;
    /// <summary>
    /// This class does not create the controls itself; whoever builds the window must assign them
    /// before OnStart uses them.
    /// </summary>
    public ReelSet reels = null!;
    public BetTabs bets = null!;
    public PotLabel pot = null!;
    public ResultLine result = null!;
    public WinBanner banner = null!;
    public Button spin = null!, automatic = null!;

    /// <summary>The server has let the player go: he plays on when he has chosen his bet again.</summary>
    private bool exitForced;

    /// <summary>
    /// The lambda for AutomaticChanged looks up the button only when it is called, so the button
    /// may be assigned after construction.
    /// </summary>
    public MiniGameOneLineSlot() => turns = new()
    {
        Request = MakeRequest,
        Read = OneLineResult.Read,
        Begin = Begin,
        Show = ShowResult,
        End = End,
        AskAfter = 0.6,
        Pause = static _ => 1.5,
        Stops = static result => result.Jackpot,
        AutomaticChanged = on => automatic.ShowOn(on),
    };

    public override string Key => OneLineGame.Info.Key;

    public override string StaysFor => turns.Automatic ? "Tắt tự quay trước đã." : "";

    protected override void OnStart()
    {
        reels.Show([Host.Random.Next(3), Host.Random.Next(3, 6), Host.Random.Next(6, 8)]); // no two alike
        reels.Stopped = _ => Host.Sounds.Play("bet");
        result.Say("Hai hình giống nhau là thắng");
        foreach (Button bet in bets.Node.All<Button>())
        {
            bet.Clicked = () => exitForced = false; // also the one that is chosen already
        }
    }

    protected override void Join()
    {
        exitForced = false;
        bets.ChooseFirst();
        // The answer holds a byte with the number of bets, followed by one int for each.
        this.AskUntilTold(new("GUMMY.GET_INFO"), answer => bets.Show(answer.ReadList(answer.ReadByte(), static bet => bet.ReadInt())));
    }

    protected override void Released()
    {
        // Ending autoplay alone would not do, as the player could still press the spin button;
        // MakeRequest checks this flag.
        exitForced = true;
        turns.Automatic = false;
    }

    public void ChangeBet(int bet)
    {
        turns.Automatic = false; // he has said yes to another stake
        pot.Bet = bet;
    }

    public void SetAuto() => turns.Automatic = !turns.Automatic;

    public void Spin() => turns.Start();

    private OutgoingRequest? MakeRequest()
    {
        // Checked before the bet, because a bet may still be selected and the player must be told
        // why nothing happens.
        if (exitForced)
        {
            Say("Chọn lại mức cược để chơi tiếp.");
            return null;
        }

        return bets.Bet == 0 ? null : new OutgoingRequest("GUMMY.START").WriteInt(bets.Bet).WriteString(Key);
    }

    // ---- a turn

    private void Begin()
    {
        // Locking the bets keeps bets.Bet equal to the stake, which ShowResult relies on when it
        // shows the win. End releases both.
        spin.Waiting = bets.Locked = true;
        result.Say();
        Host.Sounds.Play("spin");
        reels.Turn();
    }

    private IEnumerator<Wait> ShowResult(OneLineResult turn)
    {
        // Nothing about the result may show before the reels rest, or it would be given away.
        yield return reels.Rest(Banners.ReadSymbols(turn.Item));
        turns.Told();
        int[] won = Banners.ReadPlaces(turn.PositionWin);
        if (won.Length > 0)
        {
            // The line runs from the first place to the last winning one, crossing places that did
            // not win: for 0 and 2 it passes 0, 1, 2 and marks only 0 and 2. This takes the last
            // entry of won as the furthest place.
            reels.ShowLines([new([.. Enumerable.Range(0, won[^1] + 1)], WinLine.Colours[0]) { From = mark, Won = won }]);
        }

        if (turn.TotalMoney > 0)
        {
            result.Show(turn.TotalMoney, bets.Bet);
        }
        else
        {
            Host.Sounds.Play("sl7_miss");
        }

        if (turn.Jackpot || turn.BigWin)
        {
            // Waiting here keeps the turn open until the banner is done. A jackpot takes
            // precedence if both flags are set.
            yield return UntilDisabled.Run(banner.Show(turn.Jackpot ? WinBanner.Jackpot : WinBanner.BigWin, turn.TotalMoney, CountsUp, Celebrates));
        }
    }

    private void End(OneLineResult? turn)
    {
        spin.Waiting = bets.Locked = false;
        // Without a result ShowResult has not stopped the reels that Begin set turning, so they
        // are brought to rest here.
        if (turn == null)
        {
            reels.Rest();
        }
    }
}
