/*
 * Shows a winning hand as an animated fan. Open resets the nodes built by Make and starts Unfold,
 * which gathers the cards at the left end, spreads them with their ribs, and then reveals
 * portrait, ribbon and sum. Pairs come only from the order of the list: an even index is the outer
 * card, the next one its partner nearer the pivot. Close stops the sequence and fades the fan.
 */
using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Chan;

/// <summary>The cards of a winner open like a fan, with his face at its pivot and what he called below it.</summary>
internal sealed class WinningFan : Component
{
    /// <summary>From then on there is time for the money.</summary>
    public const double IsRead = 1.62;

    /// <summary>
    /// Snaps and Jumps are moments counted from the start, like IsRead; Gathers, Opens and Pops are
    /// durations. Each movement must end before the next moment: 0.56 + 0.4 is less than 1.06.
    /// </summary>
    private const double Gathers = 0.5, Snaps = 0.56, Opens = 0.4, Jumps = 1.06, Pops = 0.35;
    /// <summary>
    /// Step and Widest are degrees: ten pairs span 9 * 13.2 = 118.8, while eleven are squeezed to
    /// 11.9 each.
    /// </summary>
    private const float X = 853, Y = 728, Reach = 462, SecondIsNearer = 78, Width = 70, Step = 13.2f, Widest = 119, CallSize = 46;
    private const int InOneLine = 20;

    private Node ribs = null!, fan = null!, winner = null!, ribbon = null!;
    private Picture portrait = null!;
    private Label title = null!;
    private Tag reckoning = null!;
    private Routine? unfolding;

    public static Node Make()
    {
        // Created before the nodes, because As stores them in its fields.
        WinningFan won = new();
        return new Node("fan", All, won,
            new Node("ribs", All).As(out won.ribs),
            new Node("fan cards", All).As(out won.fan),
            new Node("winner", OnDisc(X, Y, 125), new Picture("effects/glow-disc"), Ui.Face("portrait", InDisc(125, 125, 68), frame: "avatars/frame-own").As(out won.portrait)).Hidden().As(out won.winner),
            new Node("call", On(X - 320, 764, 640, 640 * 140 / 600f), new Picture("effects/ribbon"),
                Ui.Text("title", TextPlace.Mid(320, 66 + 0.36f * CallSize, 374).Inside, "", Texts.WindowTitle.Sized(CallSize)).As(out won.title)).Hidden().As(out won.ribbon),
            new Node("sum", On(X - 100, 887, 200, 46), new Tag { TextSize = 24 }, new Node("title", All, new Label("", Texts.Name))).Hidden().As(out won.reckoning)).Hidden();
    }

    /// <param name="cards">Pair after pair, and where each lay.</param>
    /// <param name="face">The picture of the winner.</param>
    /// <param name="call">What he has won with.</param>
    /// <param name="sum">How it is counted.</param>
    public void Open(IReadOnlyList<(int Code, CardPlace From)> cards, string face, string call, string sum)
    {
        // Close leaves the old cards and ribs in place, so they are removed here.
        fan.DestroyChildren();
        ribs.DestroyChildren();
        winner.Active = ribbon.Active = reckoning.Node.Active = false;
        Node.Appear();
        portrait.Name = face;
        (string lines, float size) = call.Length > InOneLine ? (BreakInTwo(call), 26) : (call, CallSize);
        (title.Text, title.FontSize) = (lines, size);
        // Otherwise an earlier sequence could add its ribs to the new fan.
        unfolding?.Stop();
        unfolding = UntilDisabled.Run(Unfold(cards, sum));
    }

    // After the name that ends nearest to the middle; a single one between its words.
    private static string BreakInTwo(string call)
    {
        char end = call.Contains(',') ? ',' : ' ';
        // The cut falls just after a separator: "Thông, chì, bạch thủ, tôm" has 25 characters and
        // commas ending at 6, 11 and 21, so 11 is nearest to 12. Without a separator the text
        // stays whole.
        int at = Enumerable.Range(1, call.Length).Where(i => call[i - 1] == end).DefaultIfEmpty(call.Length).MinBy(i => Math.Abs(i - call.Length / 2));
        return $"{call[..at].TrimEnd()}\n{call[at..].TrimStart()}".TrimEnd();
    }

    private IEnumerator<Wait> Unfold(IReadOnlyList<(int Code, CardPlace From)> cards, string sum)
    {
        // An odd last card counts as a pair.
        int pairs = (cards.Count + 1) / 2;
        float step = Math.Min(Step, Widest / Math.Max(1, pairs - 1)), first = -(pairs - 1) * step / 2;
        Node[] open = [.. cards.Select(card => CardView.Make(card.Code, card.From, ChanGame.LongCards))];
        fan.Add(open);
        for (int i = 0; i < open.Length; i++)
        {
            open[i].FlyTo(PlaceAt(first, isSecond: i % 2 == 1), Gathers);
        }

        yield return Snaps;

        Node[] sticks = [.. Enumerable.Range(0, pairs).Select(_ => Rib(first))];
        ribs.Add(sticks);
        for (int i = 0; i < open.Length; i++)
        {
            (Node card, bool isSecond) = (open[i], i % 2 == 1);
            // Animating the angle instead of the position moves the cards along an arc. Both cards
            // of a pair share i / 2.
            card.Animate("position", first, first + i / 2 * step, Opens, angle => card.Put(PlaceAt(angle, isSecond))).With(Ease.BackOut);
        }

        for (int pair = 0; pair < pairs; pair++)
        {
            Node rib = sticks[pair];
            rib.Animate("rotation", first, first + pair * step, Opens, angle => rib.Rotation = -angle).With(Ease.BackOut);
        }

        yield return Jumps - Snaps;

        foreach (Node part in (Node[])[winner, ribbon])
        {
            part.Active = true;
            part.Scale = new(0.3f);
            part.ScaleTo(1, Pops).With(Ease.BackOut);
        }

        yield return IsRead - Jumps;
        if (sum.Length > 0)
        {
            reckoning.Show(sum, TagColour.Gold);
        }
    }

    // On the rim of the fan, so many degrees to the right of its middle.
    private static CardPlace PlaceAt(float angle, bool isSecond)
    {
        // Distance from the pivot to the centre of the card, so that the outer end of a first card
        // lies at Reach.
        float middle = Reach - Width * ChanGame.LongCards.Height / ChanGame.LongCards.Width / 2 - (isSecond ? SecondIsNearer : 0);
        (float sin, float cos) = MathF.SinCos(angle * MathF.PI / 180);
        // Y counts from the top but positions count upwards. Angle 0 points straight up.
        return new(new Vector2(X, Host.CanvasHeight - Y) + middle * new Vector2(sin, cos), Width / ChanGame.LongCards.Width, -angle);
    }

    /// <summary>
    /// The box ends at Y and is centred on X, so the rib turns about the pivot of the fan.
    /// </summary>
    private static Node Rib(float angle) => new Node("rib") { Pivot = new(0.5f, 0), Box = On(X - 20, Y - 218, 40, 218), Rotation = -angle }.With(new Picture("table/fan-stick"));

    public void Close()
    {
        // Otherwise the portrait, ribbon or sum could still pop up while the fan fades.
        unfolding?.Stop();
        Node.FadeFromTable();
    }
}
