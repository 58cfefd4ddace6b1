/*
 * Stacks the lighting, the winner picture and one view per half, and passes the round's state on
 * to them by side index. ShowWinner leaves effects that last, a dimmed loser and an endless pulse,
 * so ClearResult must run before the halves show another round.
 */
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>The two halves of the window, one for each side on which players bet.</summary>
internal sealed class BettingSides
{
    private const double WinnerFadeSeconds = 0.18;

    private readonly BettingSideLighting lighting = new();
    /// <summary>
    /// Indexed by the side constants of TaiXiuRound, which must therefore be 0 and 1; 1 - side then
    /// gives the opposite half.
    /// </summary>
    private readonly BettingSideView[] views = new BettingSideView[2];
    private readonly Node winnerPicture;

    public BettingSides(Action<int> onSelected) => Nodes =
    [
        new Node("halves", FillParent, lighting),
        Ui.Picture("wins", FillParent, "taixiu/big-wins").Hidden().AssignTo(out winnerPicture),
        BettingSideView.MakeNode(TaiXiuRound.TaiSide, "tai", "TÀI", "11 - 18", ButtonColour.Red, () => onSelected(TaiXiuRound.TaiSide))
            .AssignTo(out views[TaiXiuRound.TaiSide]),
        BettingSideView.MakeNode(TaiXiuRound.XiuSide, "xiu", "XỈU", "3 - 10", ButtonColour.Blue, () => onSelected(TaiXiuRound.XiuSide))
            .AssignTo(out views[TaiXiuRound.XiuSide]),
    ];

    public Node[] Nodes { get; }

    public void ShowPots(TaiXiuRound round, bool immediately)
    {
        for (int side = 0; side < views.Length; side++)
        {
            // While the state is unknown, Sides is not read, and null makes the view blank its
            // texts.
            views[side].ShowPot(round.IsStateKnown ? round.Sides[side] : null, immediately);
        }
    }

    /// <summary>Shows the bet that the player is entering, or else the buttons for a bet or a sign that betting is closed.</summary>
    public void ShowBetInput(BetEntry bet, bool isBettingOpen, bool isResultShown)
    {
        lighting.SelectedSide = bet.Side;
        for (int side = 0; side < views.Length; side++)
        {
            // The half being bet on gets the amount and shows it in place of its button; null
            // keeps the button while betting is open.
            views[side].ShowBetInput(bet.Side == side ? bet.Amount : null, isBettingOpen, isResultShown);
        }
    }

    // ---- result

    /// <summary>Called in each frame while the bowl is visible.</summary>
    public void LightFromBowl(float strength, float openFraction) => lighting.ShineFromBowl(strength, openFraction);

    public void ShowWinner(int winningSide)
    {
        winnerPicture.Get<Picture>().Name = winningSide == TaiXiuRound.TaiSide ? "taixiu/big-wins" : "taixiu/small-wins";
        winnerPicture.Active = true;
        // Fully transparent first, so that the picture fades in while the loser darkens.
        winnerPicture.Transparency = 1;
        winnerPicture.AnimateTransparency(0, WinnerFadeSeconds);
        lighting.DarkenLoser(1 - winningSide, WinnerFadeSeconds);
        views[1 - winningSide].Node.AnimateTransparency(0.5f, WinnerFadeSeconds);
        views[winningSide].StartPulse();
    }

    public void ClearResult()
    {
        winnerPicture.Active = false;
        lighting.Clear();
        Array.ForEach(views, static view => view.ClearResult());
    }
}
