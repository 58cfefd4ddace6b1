/*
 * Builds the closing view of the hunt and counts up to the total win on it. MakeNode has to run
 * first, since it creates the picture and the counter that Show uses, and it leaves the view
 * hidden. Show makes it visible and notes the time, which Close compares with the current time at
 * each click. The view does not hide itself: what happens after the click is up to the callback.
 */
using System.Numerics;
using Korval.MiniGames;
using Korval.Reels;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Journey;

/// <summary>Shows the total prize at the end of the treasure hunt.</summary>
/// <param name="closed">Called when the player clicks on the total after it has been visible for a moment.</param>
internal sealed class TreasureTotalView(Action closed) : Component
{
    /// <summary>
    /// Keeps a click that was still meant for the game from closing the total before it can be
    /// read.
    /// </summary>
    private const double MinShownSeconds = 2;

    private Node treasure = null!;
    private CountUp total = null!;
    private double startTime;

    /// <summary>The centre of the treasure's picture, in canvas coordinates.</summary>
    public Vector2 TreasureCentre => treasure.ToCanvasPoint(treasure.Size / 2);

    public Node MakeNode()
    {
        TextStyle titleStyle = new TextStyle(48, FontWeight.ExtraBold, Palette.GoldText).WithOutline(8, Palette.Red4);
        Surface totalBackground = new(Palette.JackpotBackground, 99) { Line = Palette.GoldLeafFrame, LineWidth = 3 };
        // The blocker fills the parent, so a click beside the disc counts too. The component is
        // part of this node, which is why Show can activate the view through Node.
        return Ui.Group("total", FillParent, this, new InputBlocker { Clicked = Close },
            Ui.Surface("shade", AroundPointOnCanvas(853, 446, 336), new Surface("#3A0820", 999)),
            new Node("rays window", AroundPointOnCanvas(853, 446, 331), new ClipMask(331),
                new Node("rays", AroundPointInParent(331, 331, 430), new LightRays(Palette.Gold2))),
            Ui.Picture("light", AroundPointOnCanvas(853, 376, 260), "effects/glow-disc").WithAlpha(0.9f),
            Ui.Picture("treasure", AroundPointOnCanvas(853, 330, 145), "shop/coins-5").AssignTo(out treasure),
            Ui.Picture("ribbon", OnCanvas(533, 425, 640, 150), "effects/ribbon", null,
                Ui.Text("title", Centre(320, 87, 400).InParent, "Tổng thưởng", titleStyle)),
            Ui.Surface("sum", OnCanvas(638, 578, 430, 92), totalBackground,
                Ui.Text("gold", Centre(215, 68, 390).InParent, "0", new(62, FontWeight.ExtraBold, Palette.GoldText))
                    .With(new CountUp { Seconds = AnimationSeconds.LongCountUp }.AssignTo(out total))),
            new Node("confetti", FillParent,
                new FallingPictures(WinBanner.ConfettiPictures) { Count = 22, PictureWidth = (30, 46), HorizontalGap = (480, 1230) }))
            .Hidden();
    }

    public void Show(long totalWin)
    {
        // Set anew at each call, so the waiting time also applies when the view is shown again.
        startTime = Host.Now;
        Node.Active = true;
        treasure.ZoomFrom(0.3f, 0.22);
        total.Show(totalWin);
    }

    private void Close()
    {
        // Earlier clicks are dropped, not remembered. If the view appears at 100.0, a click at
        // 101.9 does nothing, and one at 102.0 calls closed.
        if (Host.Now >= startTime + MinShownSeconds)
        {
            closed();
        }
    }
}
