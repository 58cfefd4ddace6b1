/*
 * Presents a collected prize: the cards of the round fly into a fan, arrows mark the guesses, and
 * the won sum counts up. Make has to come first because it fills the fields that Show works on.
 * Show owns the timing and the clean-up; it runs SpreadOut as a second routine and calls DropSum
 * itself after 0.3 s. SpreadOut and Pop both get their coordinates from Place, which keeps cards
 * and arrows on two arcs around one centre.
 */
using Korval.CardTable;
using Korval.MiniGames;
using static Korval.Engine.Box;

namespace Korval.Games.CaoThap;

/// <summary>
/// The way to the prize, once it has been collected: all cards of the round in a fan, with every guess between them. It
/// leaves the lowest row free, where the next round can start at once.
/// </summary>
internal sealed class WonShow : Component
{
    private const double Stays = 3, Flies = 0.24, Next = 0.04, GuessPops = 0.12, SumDrops = 0.5, SumCounts = 1.5, Leaves = 0.14;
    private const float MiddleX = 380, MiddleY = 836, CardsAt = 620, GuessesAt = 704, Apart = 8.6f, Widest = 52;

    private Node fan = null!, sum = null!, ribbon = null!;
    private Label title = null!;
    private CountUp gold = null!;

    public static Node Make()
    {
        WonShow show = new();
        return Ui.Surface("won", In(5, 5, 750, 484), new Surface("#E604061A #E604061A@81 #0004061A", 29), show, new Clip(29), new Cover(),
            Ui.Group("all", In(-5, -5, CaoThapLook.Width, CaoThapLook.Height),
                new Node("rays", InDisc(MiddleX, 230, 480), new Rays(Palette.Gold2)).Faded(0.8f),
                Ui.Picture("light", InDisc(MiddleX, 230, 300), "effects/glow-disc"),
                Ui.Surface("foot", In(5, 399, 750, 90), new Surface("#0027091C #FF27091C", 0)), // into the colour of the window
                Ui.Group("fan", All).As(out show.fan),
                Ui.Picture("heap", InDisc(118, 378, 66), "shop/coins-3"),
                Ui.Picture("heap", InDisc(642, 384, 63), "shop/coins-2"),
                Ui.Picture("ribbon", In(130, 234, 500, 117), "effects/ribbon", null, false,
                    Ui.Text("title", TextPlace.Mid(250, 68, 300).Inside, "", new TextStyle(40, Weight.ExtraBold, Palette.GoldText) { Outline = 8, OutlineColour = Palette.Red4 }).As(out show.title)).As(out show.ribbon),
                Ui.Surface("sum", In(184, 336, 392, 94), new Surface(Palette.JackpotWell, 99) { Line = Palette.LeafFrame, LineWidth = 3.5f },
                    Ui.Text("gold", TextPlace.Mid(196, 70, 340).Inside, "", new(64, Weight.ExtraBold, Palette.GoldText))
                        .With(new CountUp { Seconds = SumCounts, Growth = 1.15f, Format = static gold => "+" + CaoThapControl.Money(gold) }).As(out show.gold)).As(out show.sum))).Hidden();
    }

    /// <summary>Stop it and it has gone.</summary>
    public IEnumerator<Wait> Show(IReadOnlyList<Dealt> way, Outcome outcome)
    {
        Node.Active = true;
        try
        {
            (Node.Veil, Node.Zoom) = (1, 1);
            Node.VeilTo(0, Motion.Scrim);
            sum.Active = false;
            ribbon.Active = outcome.IsBig || outcome.IsJackpot;
            title.Text = outcome.IsBig ? WinBanner.BigWin : WinBanner.Jackpot;
            UntilDisabled.Run(SpreadOut(way));
            yield return 0.3;
            PlaySound(outcome.IsBig ? "big_win_1" : outcome.IsJackpot ? "big_win_3" : "win_2");
            DropSum(outcome.Won);
            // The 0.3 s waited above is part of Stays, so leaving begins about 3 s after the
            // start.
            yield return this.SecondsOf(Stays - 0.3);
            Node.ZoomTo(0.95f, Leaves);
            yield return Node.VeilTo(1, Leaves);
        }
        finally
        {
            // Being in a finally block, this happens after the fade as well as when the routine is
            // disposed early. Without it, the old cards would still be in the fan at the next
            // Show.
            Node.StopTweensBelow();
            fan.DestroyChildren();
            Node.Active = false;
        }
    }

    private IEnumerator<Wait> SpreadOut(IReadOnlyList<Dealt> way)
    {
        // In degrees, centred on 0. Two cards lie at -4.3 and 4.3; eleven are 52 / 10 = 5.2 apart,
        // from -26 to 26.
        float apart = Math.Min(Apart, Widest / Math.Max(1, way.Count - 1)), first = -apart * (way.Count - 1) / 2;
        for (int i = 0; i < way.Count; i++)
        {
            // The inner Math.Max gives the index of the oldest card that still fits into the row.
            // Cards before it would get a negative slot, so the outer one lets them start from
            // slot 0.
            Node card = CardView.Make(way[i].Card, CaoThapLook.InRow(Math.Max(0, i - Math.Max(0, way.Count - CaoThapLook.Slots))));
            fan.Add(card);
            card.FlyTo(Place(first + i * apart, CardsAt, 1.1f), Flies);
            card.Get<CardView>().Glow = i == way.Count - 1 ? 1 : 0;
            PlaySound("card_start");
            if (way[i].Guess is { } guess)
            {
                // Half a step back lies between the previous card and this one. With two cards
                // that is 4.3 - 4.3 = 0, the middle of the fan.
                Pop(guess, first + (i - 0.5f) * apart);
            }

            yield return Next;
        }
    }

    private void Pop(int guess, float angle)
    {
        CardPlace place = Place(angle, GuessesAt, 1);
        Node arrow = Ui.Picture("guess", InDisc(place.Middle.X, CaoThapLook.Height - place.Middle.Y, 23), guess == CaoThapControl.Higher ? "high-low/arrow-up" : "high-low/arrow-down");
        arrow.Rotation = place.Tilt;
        arrow.Zoom = 0;
        fan.Add(arrow);
        // The delay equals the card's flight time, so the arrow stays at zoom 0 until its card has
        // landed.
        arrow.ZoomTo(1, GuessPops).With(Ease.BackOut, delay: Flies);
    }

    private static CardPlace Place(float angle, float radius, float scale)
    {
        (float sin, float cos) = MathF.SinCos(angle * MathF.PI / 180);
        // Sine moves the point sideways and cosine upwards from the centre: a card at 26 degrees
        // gets x = 380 + 272 = 652 and y = 836 - 557 = 279.
        return CaoThapLook.At(MiddleX + radius * sin, MiddleY - radius * cos, scale, -angle);
    }

    private void DropSum(long won)
    {
        sum.Active = true;
        sum.Veil = 1;
        sum.VeilTo(0, Flies);
        sum.LandFrom(5, SumDrops);
        // Puts the counter back to 0 first; otherwise it would still hold the sum of an earlier
        // win when the count begins.
        gold.Show(0, atOnce: true);
        gold.Show(won);
    }
}
