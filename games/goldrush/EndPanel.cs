/*
 * Covers the game window with the final total, hidden until Show is called. MakeNode builds the
 * nodes and stores the animated parts in the panel; Show then resets those parts and starts their
 * animations. A click goes through TryClose to the close action that the owner supplied. The panel
 * contains a countdown clock but does not run it: the owner does so through the Clock property.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.GoldRush;

/// <summary>Shows the total at the end of the game. A click closes the game early, but not before the player could read the total.</summary>
internal sealed class EndPanel(Action close) : Component
{
    private const double MinShownSeconds = 2;

    private Node lastStoneGoldPanel = null!, cart = null!, board = null!;
    private Label lastStoneGoldLabel = null!;
    private CountUp totalCounter = null!;
    private CountdownClock clock = null!;
    /// <summary>
    /// Host time of the latest Show, from which TryClose measures how long the total has been on
    /// screen.
    /// </summary>
    private double appearTime;

    public CountdownClock Clock => clock;

    public static Node MakeNode(float windowWidth, float windowHeight, Action close, out EndPanel panel)
    {
        // The panel must exist before the click area, whose handler is a method of the panel.
        panel = new(close);
        Surface lastStoneGoldBackground = new(SKColor.Parse("#0A0620"), 25) { Line = Palette.Gold2, LineWidth = 2.5f };
        TextStyle titleStyle = new TextStyle(50, FontWeight.ExtraBold, Palette.GoldText).WithOutline(10, "#4A2410");
        InputBlocker closeArea = new() { Clicked = panel.TryClose };
        return new Node("end", InParent(7, 7, windowWidth - 14, windowHeight - 14), panel, new ClipMask(27), closeArea,
            new Node("shade", FillParent, new ColourFill(Palette.Ink.Fade(0.9f))),
            new Node("rays", AroundPointInParent(783, 309, 1100), new LightRays(Palette.Gold2.Fade(0.24f))),
            Ui.Surface("last", InParent(165, 449, 180, 50), lastStoneGoldBackground,
                Ui.Text("gold", Centre(90, 34, 160).InParent, "", new(26, FontWeight.ExtraBold, Palette.Gold2))
                    .AssignTo(out panel.lastStoneGoldLabel))
                .AssignTo(out panel.lastStoneGoldPanel),
            Ui.Picture("cart", AroundPointInParent(783, 667, 135), "gold-rush/cart").AssignTo(out panel.cart),
            Ui.Picture("buffalo", InParent(1048, 458, 281, 390), "heroes/buffalo"),
            Ui.Picture("board", InParent(342, 103, 882, 412), "gold-rush/banner-total", null,
                Ui.Text("title", Centre(441, 213).InParent, "Tổng thưởng", titleStyle),
                Ui.Text("gold", Centre(441, 320, 540).InParent, "0", new(72, FontWeight.ExtraBold, Palette.GoldText))
                    .With(new CountUp { Seconds = AnimationSeconds.LongCountUp }.AssignTo(out panel.totalCounter)))
                .AssignTo(out panel.board),
            CountdownClock.MakeNode(InParent(143, 643, 452, 72), 22).AssignTo(out panel.clock))
            .Hidden();
    }

    /// <param name="lastStoneGold">The Gold in the stone that has ended the game; null if all stones are open.</param>
    public void Show(long total, int? lastStoneGold)
    {
        const double DropSeconds = 0.5, RollSeconds = 0.7;
        appearTime = Host.Now;
        Node.Active = true;
        Node.Transparency = 1;
        // Without a last stone the small panel is switched off, so the bare plus sign that the
        // label gets from a null amount is not seen.
        lastStoneGoldPanel.Active = lastStoneGold != null;
        Node.AnimateTransparency(0, AnimationSeconds.FadeScrim);
        lastStoneGoldLabel.Text = $"+{lastStoneGold:N0}";
        // Board and cart are first moved away from their places in the layout; animating the
        // offset back to zero brings them in.
        board.DrawOffset = new(0, 600);
        cart.DrawOffset = new(-900, 0);
        board.AnimateDrawOffset(default, DropSeconds).With(Ease.BackOut);
        cart.AnimateDrawOffset(default, RollSeconds).With(Ease.CubicOut);
        // The count waits for as long as the board moves, so the player sees the total run up from
        // the start.
        totalCounter.Show(total, delay: DropSeconds);
        PlaySound(total > 0 ? "win_3" : "");
    }

    private void TryClose()
    {
        // If the panel appeared at 100.0, a click at 101.9 is ignored and one at 102.0 closes the
        // game.
        if (Host.Now >= appearTime + MinShownSeconds)
        {
            close();
        }
    }
}
