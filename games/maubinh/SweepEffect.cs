/*
 * Plays the timed effect around one hand that has won or lost everything. Show cancels whatever is
 * still running and starts AnimateWin or AnimateLoss, which wait from one fixed moment to the next
 * while the seal drops, the table shakes and the marks fade. Both routines share the seal,
 * StampSealOn, ShakeTable and FadeOut; only a loss uses the cracks, the dust and the heap.
 * MakeNode and MakeTableCracks must both have run before Show or Stop, because these touch the
 * nodes of both.
 */
using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

/// <summary>
/// Shown when a player loses all three rows to everybody, or wins them all: a seal lands on the hand, and the table shakes.
/// A losing hand also falls into a heap.
/// </summary>
internal sealed class SweepEffect : Component
{
    private const double BumpSeconds = 0.115, ShowSeconds = 1, FadeSeconds = 0.2;
    /// <summary>
    /// Counted from the start of the effect. The routines wait for the differences, so the times
    /// must stay in ascending order. The collapse gets 0.46 - 0.345 = 0.115 seconds, which equals
    /// BumpSeconds, so it ends as the seal lands.
    /// </summary>
    private const double SealStartTime = 0.32, CollapseStartTime = 0.345, SealLandTime = 0.46;
    /// <summary>
    /// 0.46 + 1 + 0.2 = 1.66 seconds, the sum of the waits in either routine plus the final fade.
    /// </summary>
    public const double TotalSeconds = SealLandTime + ShowSeconds + FadeSeconds;

    // When each winner's hand bumps towards the losing hand, in seconds from the start of the effect.
    private static readonly double[] winnerBumpTimes = [0, 0.23, 0.345];
    /// <summary>
    /// Offsets from the centre of the heap, with Y counted downwards, and the width of each cloud.
    /// </summary>
    private static readonly (float X, float Y, float Width)[] dustPositions =
        [(-231, 110, 104), (-159, 146, 74), (229, 114, 110), (157, 150, 70)];
    private Routine? showRoutine;
    private Node tableCracks = null!, dustClouds = null!, seal = null!;
    private Label sealText = null!;
    private ParticleEffect confetti = null!;

    /// <summary>Creates the cracks and the dust on the table, which lie under all cards.</summary>
    public Node MakeTableCracks()
    {
        // The clouds start at 0, 0 because AnimateLoss places them anew for each heap. It pairs
        // them with dustPositions by index, so both must keep the same order.
        IEnumerable<Node> clouds = dustPositions.Select(static cloud =>
            new Node("cloud", AroundPointInParent(0, 0, cloud.Width / 2), new Picture("effects/smoke-1")));
        return new Node("broken felt", FillParent,
            new Node("cracks", OnCanvas(853 - 625, 470 - 292, 1250, 584), new Picture("table/cracks")),
            Ui.Group("dust", FillParent, [.. clouds]).AssignTo(out dustClouds))
            .Hidden()
            .AssignTo(out tableCracks);
    }

    public Node MakeNode() => new Node("collapse", FillParent, this,
        new Node("seal", OnCanvas(613, 360, 480, 152),
            new Picture(),
            new Node("text", FillParent, new Label("", TextStyles.WindowTitle).AssignTo(out sealText)))
            .AssignTo(out seal),
        new Node("confetti", AroundPointInParent(0, 0, 10),
            new ParticleEffect { PictureNames = SeatLook.ConfettiPictures, Size = 34, StartSpeed = 620 }.AssignTo(out confetti)))
        .Hidden();

    public void Show(SeatHand hand, IReadOnlyList<SeatHand> otherHands, bool hasWon)
    {
        Stop();
        // Has to follow Stop, which sends the same node away.
        Node.ShowImmediately();
        // The parent is visible from now on, but the seal must stay unseen until StampSealOn runs
        // at 0.32 seconds.
        seal.Alpha = 0;
        showRoutine = UntilDestroyed.Run(hasWon ? AnimateWin(hand) : AnimateLoss(hand, otherHands));
    }

    private IEnumerator<Wait> AnimateLoss(SeatHand hand, IReadOnlyList<SeatHand> winners)
    {
        PlaySound("start_match"); // this sound has a drum beat for each winner and a gong for the seal
        // Zip stops at the shorter list: two winners bump at 0 and 0.23 seconds, and the third
        // time is unused.
        foreach ((SeatHand winner, double bumpTime) in winners.Zip(winnerBumpTimes))
        {
            UntilDisabled.After(bumpTime, () =>
            {
                winner.HasGlow = true;
                winner.BumpTowards(hand, BumpSeconds);
            });
        }

        yield return SealStartTime;
        TextStyle sealStyle = TextStyles.WindowTitle.WithSize(70).WithFill(Palette.Cream).WithOutline(7, Palette.Red4);
        StampSealOn(hand, "SẬP 3 CHI", "table/seal-lost", sealStyle);
        yield return CollapseStartTime - SealStartTime;
        hand.CollapseIntoHeap(BumpSeconds);
        yield return SealLandTime - CollapseStartTime;

        tableCracks.ShowImmediately();
        ShakeTable();
        Vector2 centre = hand.HeapCentre;
        foreach ((Node cloud, (float x, float y, _)) in dustClouds.Children.Zip(dustPositions))
        {
            // The canvas counts Y upwards, hence the minus: the first cloud lands 231 to the left
            // of the centre and 110 below it.
            cloud.CanvasPosition = centre + new Vector2(x, -y);
            cloud.Scale = new(0.67f);
            cloud.Alpha = 1;
            cloud.ScaleTo(1, 0.5).With(Ease.CubicOut);
            // The target is relative to the position set just above, so this must come after it.
            // Clouds left of the centre drift 40 further left, the others 40 to the right.
            cloud.MoveTo(cloud.Position + new Vector2(MathF.Sign(x) * 40, 0), 0.5).With(Ease.CubicOut);
        }

        yield return ShowSeconds;
        // The heap is sorted back into rows during the same 0.2 seconds in which the seal and the
        // cracks fade.
        hand.MoveCardsToRows(FadeSeconds);
        FadeOut([.. winners]);
    }

    private IEnumerator<Wait> AnimateWin(SeatHand hand)
    {
        PlaySound("start_match");
        hand.HasGlow = true;
        yield return SealStartTime;
        TextStyle sealStyle = TextStyles.WindowTitle.WithSize(58).WithFill(Palette.Brown) with { OutlineWidth = 0 };
        StampSealOn(hand, "THẮNG 3 CHI", "table/seal-won", sealStyle);
        yield return SealLandTime - SealStartTime;
        ShakeTable();
        confetti.Node.CanvasPosition = hand.HeapCentre;
        confetti.EmitParticles(40);
        yield return ShowSeconds;
        FadeOut([hand]);
    }

    private void StampSealOn(SeatHand hand, string text, string picture, TextStyle style)
    {
        seal.Get<Picture>().Name = picture;
        sealText.Text = text;
        sealText.Style = style;
        seal.CanvasPosition = hand.HeapCentre;
        seal.Rotation = 6;
        seal.Scale = new(2.6f);
        seal.Alpha = 0;
        seal.FadeTo(1, 0.08);
        // Takes 0.46 - 0.32 = 0.14 seconds. QuadIn makes the seal fastest at the end, so it seems
        // to hit the table just when the callers shake it.
        seal.ScaleTo(1, SealLandTime - SealStartTime).With(Ease.QuadIn);
    }

    // The table is slightly enlarged while it shakes, so that its edges stay outside the screen.
    private void ShakeTable()
    {
        Node tableNode = Node.FindUpwards<MauBinhController>()!.Node;
        // Strength falls from 1 to 0, so the table ends exactly at offset 0 and zoom 1. The zoom
        // holds 1.03 until strength 0.5 and then shrinks; at 0.25 it is 1.015, while the offset is
        // at most 3 on each axis.
        tableNode.Animate("quake", 1, 0, 0.4, strength =>
        {
            tableNode.DrawOffset = new Vector2(MathF.Sin(strength * 43), MathF.Cos(strength * 31)) * 12 * strength;
            tableNode.Zoom = 1 + 0.03f * MathF.Min(1, strength * 2);
        }).With(Ease.Linear);
    }

    /// <summary>
    /// Takes the hands whose glow the routine switched on: the opponents after a loss, the hand
    /// itself after a win.
    /// </summary>
    private void FadeOut(SeatHand[] glowingHands)
    {
        tableCracks.FadeOut(FadeSeconds).With(Ease.QuadIn);
        seal.FadeTo(0, FadeSeconds).With(Ease.QuadIn);
        foreach (SeatHand winner in glowingHands)
        {
            winner.HasGlow = false;
        }
    }

    public void Stop()
    {
        // The routine goes first, so that it cannot show the cracks or shake the table after they
        // have been sent away.
        showRoutine?.Stop();
        Node.FadeFromTable();
        tableCracks.FadeFromTable();
    }
}
