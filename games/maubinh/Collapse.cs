/*
 * Plays the short scene after a player has lost or won all three rows. MakeGround and Make create
 * two separate layers, one under the cards and one with the seal and the confetti, and both must
 * exist before Show or Stop is called. Show ends an earlier scene and starts one of two routines,
 * Fall or Stand, which share the seal, the shaking table and the way the scene ends. Their steps
 * follow one timetable of constants, so that knocks, seal and shaking meet at the same moment.
 */
using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

/// <summary>
/// Somebody has lost all three rows to everybody: his hand comes down, and the table shakes. Or he has won them all, and
/// his hand stands.
/// </summary>
internal sealed class Collapse(MauBinhController table) : Component
{
    /// <summary>
    /// SealComes, FallsAt and Lands are moments counted from the start, while Knock, Stays and Goes
    /// are durations. Lands is FallsAt + Knock = 0.345 + 0.115 = 0.46, and the whole scene takes
    /// 0.46 + 1 + 0.2 = 1.66 seconds.
    /// </summary>
    private const double Knock = 0.115, SealComes = 0.32, FallsAt = 0.345, Lands = 0.46, Stays = 1, Goes = 0.2;
    public const double Seconds = Lands + Stays + Goes;

    /// <summary>
    /// Start of each winner's knock. There are three entries, so a fourth winner would throw in
    /// Fall. The last one equals FallsAt: the hand falls with the third knock.
    /// </summary>
    private static readonly double[] knocks = [0, 0.23, 0.345];
    /// <summary>
    /// Offsets from the middle of the hand, and the width of each cloud.
    /// </summary>
    private static readonly (float X, float Y, float Width)[] dust = [(-231, 110, 104), (-159, 146, 74), (229, 114, 110), (157, 150, 70)];
    private Routine? running;
    private Node ground = null!, dustClouds = null!, seal = null!;
    private Label sealText = null!;
    private Sparks confetti = null!;

    /// <summary>What lies on the felt, under all cards.</summary>
    public Node MakeGround() => new Node("broken felt", All,
        new Node("cracks", On(853 - 625, 470 - 292, 1250, 584), new Picture("table/cracks")),
        Ui.Group("dust", All, [.. dust.Select(static cloud => new Node("cloud", InDisc(0, 0, cloud.Width / 2), new Picture("effects/smoke-1")))]).As(out dustClouds)).Hidden().As(out ground);

    public Node Make() => new Node("collapse", All, this,
        new Node("seal", On(613, 360, 480, 152), new Picture(), new Node("text", All, new Label("", Texts.WindowTitle).Out(out sealText))).As(out seal),
        new Node("confetti", InDisc(0, 0, 10), new Sparks { Pictures = SeatLook.Confetti, Size = 34, Speed = 620 }.Out(out confetti))).Hidden();

    public void Show(SeatHand hand, IReadOnlyList<SeatHand> winners, bool won)
    {
        // Must come before Appear, because it fades out the same node and ends the routine that
        // would go on moving the seal.
        Stop();
        Node.Appear();
        // Hides the seal of an earlier scene until StampOn places it again.
        seal.Alpha = 0;
        running = UntilDestroyed.Run(won ? Stand(hand) : Fall(hand, winners));
    }

    private IEnumerator<Wait> Fall(SeatHand hand, IReadOnlyList<SeatHand> winners)
    {
        PlaySound("start_match"); // a drum for each winner, and the gong for the seal
        for (int i = 0; i < winners.Count; i++)
        {
            SeatHand winner = winners[i];
            // The knocks overlap the steps below, so they are scheduled separately, and
            // running.Stop() alone does not cancel them. Each lambda captures its own winner,
            // declared inside the loop.
            UntilDisabled.After(knocks[i], () =>
            {
                winner.Lit = true;
                winner.KnockAt(hand, Knock);
            });
        }

        // Each wait is the difference between two moments: 0.32 + 0.025 + 0.115 = 0.46.
        yield return SealComes;
        StampOn(hand, "SẬP 3 CHI", "table/seal-lost", Texts.WindowTitle.Sized(70).In(Palette.Cream).Outlined(7, Palette.Red4));
        yield return FallsAt - SealComes;
        hand.FallApart(Knock);
        yield return Lands - FallsAt;

        ground.Appear();
        ShakeTable();
        Vector2 middle = hand.Middle;
        // Clouds and entries are paired by position, which works because MakeGround creates the
        // clouds in the order of the array.
        foreach ((Node cloud, (float x, float y, _)) in dustClouds.Children.Zip(dust))
        {
            // The y offset is subtracted: the first cloud is placed at (-231, -110) from the
            // middle.
            cloud.CanvasPosition = middle + new Vector2(x, -y);
            (cloud.Scale, cloud.Alpha) = (new(0.67f), 1);
            cloud.ScaleTo(1, 0.5).With(Ease.CubicOut);
            // Drifts outwards, away from the hand: x goes from -231 to -271 on the left, and from
            // 229 to 269 on the right.
            cloud.MoveTo(cloud.Position + new Vector2(MathF.Sign(x) * 40, 0), 0.5).With(Ease.CubicOut);
        }

        yield return Stays;
        hand.Gather(Goes);
        Leave([.. winners]);
    }

    private IEnumerator<Wait> Stand(SeatHand hand)
    {
        PlaySound("start_match");
        hand.Lit = true;
        yield return SealComes;
        StampOn(hand, "THẮNG 3 CHI", "table/seal-won", Texts.WindowTitle.Sized(58).In(Palette.Brown) with { Outline = 0 });
        // Skips FallsAt, as no hand falls here, but still reaches Lands when the seal does.
        yield return Lands - SealComes;
        ShakeTable();
        confetti.Node.CanvasPosition = hand.Middle;
        confetti.Burst(40);
        yield return Stays;
        Leave([hand]);
    }

    private void StampOn(SeatHand hand, string text, string picture, TextStyle style)
    {
        seal.Get<Picture>().Name = picture;
        (sealText.Text, sealText.Style) = (text, style);
        seal.CanvasPosition = hand.Middle;
        (seal.Rotation, seal.Scale, seal.Alpha) = (6, new(2.6f), 0);
        seal.FadeTo(1, 0.08);
        // Shrinks from 2.6 to 1 in 0.14 seconds and gets faster, so the seal hits the table
        // exactly when the shaking starts.
        seal.ScaleTo(1, Lands - SealComes).With(Ease.QuadIn);
    }

    // A little larger meanwhile, so that its edges stay out of sight.
    private void ShakeTable()
    {
        Node all = table.Node;
        // The value runs from 1 down to 0 and also scales the movement, so the table ends exactly
        // at rest, with no offset and a zoom of 1.
        all.Animate("quake", 1, 0, 0.4, left =>
        {
            all.Lift = new Vector2(MathF.Sin(left * 43), MathF.Cos(left * 31)) * 12 * left;
            // Stays at 1.03 for the first 0.2 seconds, until left is 0.5, and then shrinks back;
            // at 0.25 it is 1.015.
            all.Zoom = 1 + 0.03f * MathF.Min(1, left * 2);
        }).With(Ease.Linear);
    }

    /// <summary>
    /// Only starts the fading and does not wait for it. The caller passes the hands that it has
    /// lit: the winners in Fall, the hand itself in Stand.
    /// </summary>
    private void Leave(SeatHand[] lit)
    {
        ground.FadeAway(Goes).With(Ease.QuadIn);
        seal.FadeTo(0, Goes).With(Ease.QuadIn);
        foreach (SeatHand winner in lit)
        {
            winner.Lit = false;
        }
    }

    public void Stop()
    {
        // Null before the first scene, so Stop may be called when nothing has been shown yet.
        running?.Stop();
        Node.FadeFromTable();
        ground.FadeFromTable();
    }
}
