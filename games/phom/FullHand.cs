/*
 * Stages a win with a full hand as one timed routine and gives the cards back to the table at the
 * end. Make and MakeDrum build the nodes and fill the fields that the other methods use, so both
 * must have run, and felt must be set, before Call or Clear. Call clears what an earlier run left
 * and starts Play, which lays out its own card nodes through OpenFans and Fan, then goes from wait
 * to wait through letter, stick and drum. Its last step destroys those nodes and reports their
 * places through ended.
 */
using System.Numerics;
using Korval.CardTable;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

/// <summary>"Ù": all cards lie in melds. They open like fans, and the drum of the table is struck.</summary>
internal sealed class FullHand : Component
{
    /// <summary>How long it has the table for itself.</summary>
    public const double Seconds = 2.5;

    /// <summary>
    /// StickSwings, Strikes and LetterIsRead count from the start of Play, which therefore waits
    /// for their differences; the others are durations or, for NextMeld, a delay per meld.
    /// LetterIsRead + LetterLeaves = 2.5 has to stay equal to Seconds.
    /// </summary>
    private const double NextMeld = 0.125, MeldOpens = 0.24, LetterLands = 0.825, LetterIsRead = 1.5, StickSwings = 0.46, Strikes = 0.56, LetterLeaves = 1;
    private static readonly Vector2 letterPlace = new(853, 448), stickPlace = new(742, 686);
    private readonly List<Node> cards = [];
    private Node drum = null!, firstRing = null!, secondRing = null!, letter = null!, stick = null!, blow = null!;
    private CardLight light = null!;
    private Routine? calling;

    /// <summary>Filled in by the look of the table.</summary>
    internal FeltLight felt = null!;

    public Node Make() => new("full hand", All, this,
        CardLight.Make("fan light", CardLight.Gold).As(out light),
        Ui.Picture("letter", On(683, 357, 340, 310), "table/u").Hidden().As(out letter),
        new Node("stick", On(723, 257.5f, 214, 121), new Picture("table/u-stick")) { Pivot = new(0.09f, 0.86f) }.Hidden().As(out stick), // the hand that holds it
        Ui.Picture("blow", On(738, 206, 300, 160), "table/strike").Hidden().As(out blow));

    /// <summary>Belongs behind the cards of the table.</summary>
    public Node MakeDrum() => Ui.Group("drum", All,
        Ui.Picture("lit", OnDisc(853, 420, 380), "table/drum-lit"),
        Ring("ring0", 220, 9, 0.9f).As(out firstRing),
        Ring("ring1", 258, 5, 0.45f).As(out secondRing)).Hidden().As(out drum);

    private static Node Ring(string name, float radius, float width, float strength) =>
        new(name, OnDisc(853, 420, radius), new Skin(new Surface(SKColors.Transparent, 999) { Line = Palette.Gold1.Fade(strength), LineWidth = width }));

    /// <param name="melds">The cards of each.</param>
    /// <param name="from">Where a card was seen before.</param>
    /// <param name="turnOver">Nobody could see them.</param>
    /// <param name="winner">His seat gets the word in the end.</param>
    /// <param name="ended">Gets the place of each card; they lie on the table from then on.</param>
    public void Call(IReadOnlyList<int[]> melds, Func<int, CardPlace> from, bool turnOver, Seat winner, Action<Func<int, CardPlace>> ended)
    {
        // A call that is cut short here never gets to its ended callback.
        Clear();
        calling = UntilDestroyed.Run(Play(melds, from, turnOver, winner, ended));
    }

    private IEnumerator<Wait> Play(IReadOnlyList<int[]> melds, Func<int, CardPlace> from, bool turnOver, Seat winner, Action<Func<int, CardPlace>> ended)
    {
        OpenFans(melds, from, turnOver);
        Appear(letter, 1, letterPlace);
        // Has to follow Appear, which sets Alpha to 1.
        letter.Alpha = 0;
        letter.FadeTo(1, 0.3);
        letter.LandFrom(10, LetterLands, spring: 0.15f);

        yield return StickSwings;
        Appear(stick, 1, stickPlace);
        stick.Rotation = 60;
        stick.RotateTo(0, Strikes - StickSwings).With(Ease.QuadIn);

        yield return Strikes - StickSwings;
        felt.Show(0.5, 1.06);
        winner.Celebrate();
        LightDrum();
        Appear(blow, 1, blow.CanvasPosition);
        blow.FadeAway(0.1).With(delay: 0.1);

        yield return LetterIsRead - Strikes;
        foreach (Node part in (Node[])[letter, stick])
        {
            part.MoveOnCanvasTo(winner.Word.Node.CanvasPosition, LetterLeaves).With(Ease.QuadInOut);
            part.ScaleTo(0.12f, LetterLeaves).With(Ease.QuadInOut);
        }

        yield return LetterLeaves;
        // Read while the nodes still exist. The codes are keys, so a card that occurs twice in the
        // melds would throw here, as would asking ended's function for a card outside them.
        Dictionary<int, CardPlace> places = cards.ToDictionary(card => card.Get<CardView>().Code, card => card.Place());
        cards.ForEach(static card => card.Destroy()); // others take their places
        // Emptied before Clear, which would otherwise dissolve nodes that are already destroyed.
        cards.Clear();
        // This stops the very routine that is running, so no further wait may come after it.
        Clear();
        winner.Word.Show("Ù", TagColour.Gold);
        ended(card => places[card]);
    }

    /// <summary>
    /// Undoes what the last run left behind: letter and stick end shrunk to 0.12 at the winner's
    /// seat, and the blow ends faded out.
    /// </summary>
    private static void Appear(Node part, float scale, Vector2 at) => (part.Active, part.Alpha, part.Scale, part.CanvasPosition) = (true, 1, new(scale), at);

    private void LightDrum()
    {
        (drum.Active, drum.Alpha) = (true, 0);
        drum.FadeTo(1, 0.2);
        // The radii must match those in MakeDrum. Dividing by them lets both rings grow from 190
        // to 276 whatever their own size: the first scales from 0.86 to 1.25, the second from 0.74
        // to 1.07.
        foreach ((Node ring, float radius, double delay) in ((Node, float, double)[])[(firstRing, 220, 0), (secondRing, 258, 0.12)])
        {
            (ring.Scale, ring.Alpha) = (new(190 / radius), 1);
            ring.ScaleTo(276 / radius, 0.6).With(Ease.CubicOut, delay);
            ring.FadeTo(0, 0.6).With(Ease.QuadIn, delay);
        }
    }

    // Side by side, 30 between them, round the middle of the table.
    private void OpenFans(IReadOnlyList<int[]> melds, Func<int, CardPlace> from, bool turnOver)
    {
        const float Between = 30, Middle = 853;
        // Three melds of three cards are 321 wide each, with two gaps 1023 in all, so the first
        // begins at 341.5.
        float left = Middle - (melds.Sum(meld => Fan.WidthOf(meld.Length)) + Between * (melds.Count - 1)) / 2;
        foreach ((int number, int[] meld) in melds.Index())
        {
            float width = Fan.WidthOf(meld.Length);
            for (int i = 0; i < meld.Length; i++)
            {
                Node card = CardView.Make(meld[i], from(meld[i]));
                Node.Add(card);
                cards.Add(card);
                card.Index = cards.Count; // over their light, behind letter and stick
                // The third meld sets off after 0.25 seconds and has arrived by 0.49, before the
                // strike.
                card.FlyTo(Fan.PlaceOf(i, meld.Length, left + width / 2), MeldOpens, number * NextMeld).With(Ease.BackOut);
                if (turnOver)
                {
                    card.TurnOver(number * NextMeld);
                }
            }

            left += width + Between;
        }

        light.Show(cards);
    }

    public void Clear()
    {
        calling?.Stop();
        foreach (Node card in cards)
        {
            card.Dissolve();
        }

        cards.Clear();
        felt.Hide();
        drum.FadeAway(0.2);
        letter.Active = stick.Active = blow.Active = false;
    }

    /// <summary>Cards in a hand: the middle one upright, the outer ones turned and lower.</summary>
    private static class Fan
    {
        private const float Step = 74, Width = 146, Height = 204;

        /// <summary>
        /// Up to four cards are 8 degrees apart; from five on the angle shrinks, 6.4 for five, so
        /// that a whole fan stays below 32 degrees.
        /// </summary>
        private static float Turn(int count) => Math.Min(8, 32f / count);

        public static float WidthOf(int count)
        {
            (float sin, float cos) = MathF.SinCos(Turn(count) * (count - 1) / 2 * MathF.PI / 180);
            // The steps between the centres plus the width that an outermost card takes up when
            // turned. Three cards turn by 8 degrees: 148 + 144.6 + 28.4 = 321.
            return (count - 1) * Step + Width * cos + Height * sin;
        }

        public static CardPlace PlaceOf(int index, int count, float middle)
        {
            const float Upright = 800;
            float off = index - (count - 1) / 2f, turn = Turn(count) * off;
            // Offset and turn have the same sign, so the result is positive on both sides: about
            // 5.2 for the outer cards of three, 0 for the middle one.
            float lower = Step * off * MathF.Tan(turn / 2 * MathF.PI / 180);
            return new(new(middle + Step * off, Host.CanvasHeight - Upright - lower), Width / CardDeck.Playing.Width, -turn);
        }
    }
}
